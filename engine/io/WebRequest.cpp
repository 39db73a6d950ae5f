#include "engine/io/WebRequest.h"

#include "engine/base/Lockstep.h"
#include "engine/base/Log.h"
#include "engine/base/Strings.h"
#include "engine/io/Codec.h"
#include "engine/io/MainQueue.h"
#include <algorithm>
#include <atomic>
#include <cctype>
#include <chrono>
#include <cstdlib>
#include <cstring>
#include <curl/curl.h>
#include <mutex>
#include <strings.h>
#include <thread>
#include <utility>

namespace engine {

using Clock = std::chrono::steady_clock;
constexpr std::chrono::milliseconds IdleTime(2000); // unused connections are kept this long for further requests
constexpr size_t HeaderLimit = 256 * 1024;

struct WebRequest::Transfer {
    // Set before sending.
    std::string address, verb = "GET", body;
    WebForm form;
    std::vector<std::pair<std::string, std::string>> headers;
    int timeout = 0, redirects = 32;
    float patience = 0;
    size_t limit = size_t(256) << 20;
    std::function<void()> whenDone;
    bool keepsReply = true;

    // Only the transfer thread uses these until the main thread has seen the end of the transfer.
    int64_t status = 0;
    std::string error, reply;
    bool networkError = false, timedOut = false;
    std::vector<std::pair<std::string, std::string>> replyHeaders;
    size_t received = 0, headerSize = 0;
    Clock::time_point heard; // when it was sent or last received something
    CURL* curl = nullptr;
    curl_slist* list = nullptr;
    curl_mime* mime = nullptr;
    char message[CURL_ERROR_SIZE] = "";

    std::atomic<float> progress = 0;
    std::atomic<bool> disposed = false;
    std::atomic<bool> delivered = false; // its end is in the main thread's queue
    bool sent = false, ended = false;    // only for the main thread

    ~Transfer() { Free(); }

    void Free() {
        curl_easy_cleanup(std::exchange(curl, nullptr));
        curl_mime_free(std::exchange(mime, nullptr));
        curl_slist_free_all(std::exchange(list, nullptr));
    }

    void Prepare();
    void PrepareForm();
    size_t TakeHeader(std::string_view line);
    size_t TakeReply(std::string_view bytes);
    bool Silent() const { return patience > 0 && Clock::now() - heard > std::chrono::duration<float>(patience); }
    void End(CURLcode code);
};

// Addresses are built from plain texts. Characters that aren't allowed in them are escaped, the rest is left as it is.
static bool InAddress(unsigned char c) { return c > ' ' && c < 127 && !std::strchr("\"<>\\^`{|}", c); }
static bool InField(unsigned char c) { return c < 127 && (std::isalnum(c) || (c && std::strchr("-._~", c))); }

void WebRequest::Transfer::Prepare() {
    curl = curl_easy_init();
    if (!curl) return;
    auto set = [this](CURLoption option, auto value) { curl_easy_setopt(curl, option, value); };
    set(CURLOPT_ERRORBUFFER, message);
    set(CURLOPT_URL, PercentEncode(address, InAddress).c_str());
    set(CURLOPT_PROTOCOLS_STR, "http,https,file");
    set(CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
    set(CURLOPT_FOLLOWLOCATION, long(redirects > 0));
    set(CURLOPT_MAXREDIRS, long(redirects));
    set(CURLOPT_TIMEOUT, long(timeout));
    set(CURLOPT_NOSIGNAL, 1L);
    set(CURLOPT_QUICK_EXIT, 1L);                  // closing doesn't wait for a slow name server
    const char* direct = std::getenv("no_proxy"); // a server on this machine is never reached through a proxy
    set(CURLOPT_NOPROXY, ((direct ? std::string(direct) + "," : "") + "localhost,127.0.0.1,::1").c_str());

    PrepareForm();
    for (auto& [name, value] : headers)
        list = curl_slist_append(list, (value.empty() ? name + ";" : name + ": " + value).c_str());
    list = curl_slist_append(list, "Expect:"); // don't wait for permission to send a long form
    set(CURLOPT_HTTPHEADER, list);

    set(CURLOPT_WRITEDATA, this);
    set(
        CURLOPT_WRITEFUNCTION, +[](char* data, size_t, size_t size, void* self) -> size_t {
            return static_cast<Transfer*>(self)->TakeReply({data, size});
        });
    set(CURLOPT_HEADERDATA, this);
    set(
        CURLOPT_HEADERFUNCTION, +[](char* data, size_t, size_t size, void* self) -> size_t {
            return static_cast<Transfer*>(self)->TakeHeader({data, size});
        });
    set(CURLOPT_NOPROGRESS, 0L);
    set(CURLOPT_XFERINFODATA, this);
    set(
        CURLOPT_XFERINFOFUNCTION, +[](void* self, curl_off_t total, curl_off_t now, curl_off_t, curl_off_t) -> int {
            if (total > 0) static_cast<Transfer*>(self)->progress = std::min(1.0f, float(double(now) / double(total)));
            return 0;
        });
}

// A form with only texts is sent URL-encoded; with a binary part it is sent as multipart.
void WebRequest::Transfer::PrepareForm() {
    if (verb == "HEAD") {
        curl_easy_setopt(curl, CURLOPT_NOBODY, 1L);
    } else if (verb != "GET" && verb != "POST") {
        curl_easy_setopt(curl, CURLOPT_CUSTOMREQUEST, verb.c_str());
        list = curl_slist_append(list, "Content-Length: 0"); // otherwise some servers wait for a body
    }
    if (verb != "POST") return;
    if (std::none_of(form.parts.begin(), form.parts.end(), [](auto& part) { return part.binary; })) {
        for (auto& part : form.parts)
            body += (body.empty() ? "" : "&") + PercentEncode(part.name, InField) + "=" +
                    PercentEncode(part.bytes, InField);
        curl_easy_setopt(curl, CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(body.size()));
        curl_easy_setopt(curl, CURLOPT_POSTFIELDS, body.c_str());
        return;
    }
    mime = curl_mime_init(curl);
    for (auto& part : form.parts) {
        curl_mimepart* to = curl_mime_addpart(mime);
        curl_mime_name(to, part.name.c_str());
        curl_mime_data(to, part.bytes.data(), part.bytes.size());
        if (!part.binary) continue;
        curl_mime_filename(to, part.fileName.empty() ? (part.name + ".dat").c_str() : part.fileName.c_str());
        curl_mime_type(to, part.mediaType.empty() ? "application/octet-stream" : part.mediaType.c_str());
    }
    form = {};
    curl_easy_setopt(curl, CURLOPT_MIMEPOST, mime);
}

size_t WebRequest::Transfer::TakeHeader(std::string_view line) {
    heard = Clock::now();
    const size_t size = line.size(), colon = line.find(':');
    headerSize += size;
    if (headerSize > HeaderLimit) {
        error = "The reply's headers are too large";
        return 0;
    }
    if (line.starts_with("HTTP/"))
        replyHeaders.clear(); // only those of the last reply are kept
    else if (colon != std::string_view::npos)
        replyHeaders.emplace_back(Trim(line.substr(0, colon)), Trim(line.substr(colon + 1)));
    return size;
}

size_t WebRequest::Transfer::TakeReply(std::string_view bytes) {
    heard = Clock::now();
    received += bytes.size();
    if (received > limit) {
        error = "The reply is too large";
        return 0;
    }
    if (keepsReply) reply.append(bytes);
    return bytes.size();
}

void WebRequest::Transfer::End(CURLcode code) {
    long number = 0;
    if (curl) curl_easy_getinfo(curl, CURLINFO_RESPONSE_CODE, &number);
    bool local = strncasecmp(address.c_str(), "file:", 5) == 0;
    status = local && code == CURLE_OK ? 200 : number;
    networkError = code != CURLE_OK;
    timedOut = code == CURLE_OPERATION_TIMEDOUT;
    if (networkError && error.empty()) error = *message ? message : curl_easy_strerror(code);
    if (!networkError && status >= 400) error = "HTTP status " + std::to_string(status);
    Free();
}

// The thread that transfers data. It starts with the first request and ends when there hasn't been one for a while.
struct WebClient {
    using Transfer = std::shared_ptr<WebRequest::Transfer>;

    std::mutex mutex;
    std::thread thread;
    CURLM* multi = nullptr; // exists while the thread runs
    std::vector<Transfer> added;
    bool ending = false;
    int open = 0; // only for the main thread

    WebClient() { curl_global_init(CURL_GLOBAL_DEFAULT); }
    static inline WebClient* made = nullptr; // never destroyed: the thread may outlast the static objects
    static WebClient& Inst() {
        if (!made) made = new WebClient;
        return *made;
    }

    void Add(Transfer transfer) {
        ++open;
        std::lock_guard lock(mutex);
        if (!multi) {
            if (thread.joinable()) thread.join(); // safe under the lock, which the old thread doesn't need any more
            multi = curl_multi_init();
            thread = std::thread([this, own = multi] { Work(own); });
        }
        added.push_back(std::move(transfer));
        curl_multi_wakeup(multi);
    }

    void Wake() {
        std::lock_guard lock(mutex);
        if (multi) curl_multi_wakeup(multi);
    }

    void End() {
        {
            std::lock_guard lock(mutex);
            ending = true;
            if (multi) curl_multi_wakeup(multi);
        }
        if (thread.joinable()) thread.join();
        ending = false;
    }

    void Deliver(const Transfer& transfer, CURLcode code) {
        transfer->End(code);
        RunOnMain([this, transfer] {
            --open;
            if (transfer->disposed) return;
            transfer->ended = true;
            if (auto callback = std::exchange(transfer->whenDone, nullptr)) callback();
        });
        transfer->delivered = true;
        transfer->delivered.notify_one();
    }

    void Work(CURLM* own) {
        std::vector<Transfer> active;
        auto lastUse = Clock::now();
        for (;;) {
            std::vector<Transfer> fresh;
            bool end;
            {
                std::lock_guard lock(mutex);
                fresh.swap(added);
                end = ending;
                if (!fresh.empty() || !active.empty())
                    lastUse = Clock::now();
                else if (end || Clock::now() - lastUse >= IdleTime) {
                    multi = nullptr;
                    break;
                }
            }
            for (auto& transfer : fresh) {
                if (transfer->curl && curl_multi_add_handle(own, transfer->curl) == CURLM_OK)
                    active.push_back(transfer);
                else
                    Deliver(transfer, CURLE_FAILED_INIT);
            }
            int count = 0;
            curl_multi_perform(own, &count);
            auto leave = [&](const Transfer& transfer, CURLcode code) {
                curl_multi_remove_handle(own, transfer->curl);
                Deliver(transfer, code);
            };
            while (CURLMsg* message = curl_multi_info_read(own, &count)) {
                if (message->msg != CURLMSG_DONE) continue;
                CURLcode code = message->data.result;
                auto at = std::find_if(active.begin(), active.end(),
                                       [&](auto& t) { return t->curl == message->easy_handle; });
                leave(*at, code);
                active.erase(at);
            }
            std::erase_if(active, [&](auto& transfer) {
                const bool broken = end || transfer->disposed, silent = transfer->Silent();
                if (broken || silent) leave(transfer, broken ? CURLE_ABORTED_BY_CALLBACK : CURLE_OPERATION_TIMEDOUT);
                return broken || silent;
            });
            if (!end) curl_multi_poll(own, nullptr, 0, active.empty() ? int(IdleTime.count()) : 1000, nullptr);
        }
        curl_multi_cleanup(own);
    }
};

WebRequest::WebRequest(std::string address) : transfer_(std::make_shared<Transfer>()) {
    transfer_->address = std::move(address);
}

WebRequest::~WebRequest() { Dispose(); }

void WebRequest::SetForm(WebForm form) {
    transfer_->verb = "POST";
    transfer_->form = std::move(form);
}

void WebRequest::SetVerb(std::string verb) {
    transfer_->verb = std::move(verb);
    transfer_->keepsReply = false;
}

void WebRequest::SetHeader(std::string name, std::string value) {
    if (name.empty() || (name + value).find_first_of(std::string_view("\r\n\0", 3)) != std::string::npos)
        return LogError("A request header can't hold line breaks");
    auto& headers = transfer_->headers;
    auto at = std::find_if(headers.begin(), headers.end(), [&](auto& h) { return h.first == name; });
    if (at == headers.end())
        headers.emplace_back(std::move(name), std::move(value));
    else
        at->second = std::move(value);
}

void WebRequest::SetTimeout(float seconds) { transfer_->timeout = int(std::clamp(seconds, 0.0f, 1e6f)); }
void WebRequest::SetPatience(float seconds) { transfer_->patience = seconds; }
void WebRequest::SetRedirectLimit(int most) { transfer_->redirects = std::max(most, 0); }
void WebRequest::SetReplyLimit(size_t bytes) { transfer_->limit = bytes; }
void WebRequest::SetWhenDone(std::function<void()> callback) { transfer_->whenDone = std::move(callback); }

void WebRequest::Send() {
    NeedMainThread();
    if (transfer_->disposed || std::exchange(transfer_->sent, true)) return;
    WebClient& client = WebClient::Inst();
    transfer_->Prepare();
    transfer_->heard = Clock::now();
    client.Add(transfer_);
    if (Lockstep::On()) transfer_->delivered.wait(false);
}

void WebRequest::Dispose() {
    if (transfer_->disposed.exchange(true)) return;
    transfer_->whenDone = nullptr;
    if (transfer_->ended) {
        transfer_->reply = {};
        transfer_->replyHeaders.clear();
    } else if (transfer_->sent)
        WebClient::Inst().Wake();
}

static const std::string none, broken = "The request was disposed";

const std::string& WebRequest::Address() const { return transfer_->address; }
int WebRequest::Timeout() const { return transfer_->timeout; }
bool WebRequest::Done() const { return transfer_->ended || transfer_->disposed; }
float WebRequest::Progress() const { return transfer_->ended ? 1 : transfer_->progress.load(); }
int64_t WebRequest::Status() const { return transfer_->ended ? transfer_->status : 0; }
const std::string& WebRequest::Error() const {
    return transfer_->ended ? transfer_->error : transfer_->disposed ? broken : none;
}
bool WebRequest::NetworkError() const {
    return transfer_->ended ? transfer_->networkError : transfer_->disposed.load();
}
bool WebRequest::TimedOut() const { return transfer_->ended && transfer_->timedOut; }
bool WebRequest::HasReply() const { return transfer_->keepsReply; }
const std::string& WebRequest::Reply() const { return transfer_->ended ? transfer_->reply : none; }

std::string WebRequest::ReplyHeader(std::string_view name) const {
    if (!transfer_->ended) return "";
    for (auto& [key, value] : transfer_->replyHeaders)
        if (key.size() == name.size() && strncasecmp(key.data(), name.data(), name.size()) == 0) return value;
    return "";
}

int RunningTransfers() { return WebClient::made ? WebClient::made->open : 0; }

void EndTransfers() {
    if (WebClient::made) WebClient::made->End();
}

} // namespace engine
