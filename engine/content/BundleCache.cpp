#include "engine/content/BundleCache.h"

#include "engine/io/Codec.h"
#include "engine/io/Files.h"
#include "engine/io/ThreadPool.h"
#include "engine/io/WebRequest.h"
#include "engine/object/PerGame.h"

namespace engine {

namespace {
std::unordered_map<std::string, std::string>& Memory() { // for a client that keeps nothing beyond the run
    static PerGame<std::unordered_map<std::string, std::string>> memory;
    return *memory;
}
std::string Folder() {
    const std::string& kept = GetFolders().persistent;
    return kept.empty() ? "" : kept + "/bundles";
}
std::string Key(std::string_view name, uint32_t checksum) { // a name never becomes a path itself
    return Md5Hex(name) + "-" + std::to_string(checksum);
}
bool Fits(const std::string& bytes, uint32_t checksum) { return !checksum || Crc32(bytes) == checksum; }
void WriteKept(const std::string& folder, const std::string& key, const std::string& bytes) {
    const std::string path = folder + "/" + key, ofThisName = path.substr(0, path.rfind('-') + 1);
    if (!CreateFolder(folder) || !WriteFile(path, bytes))
        throw std::runtime_error("a bundle can't be written to " + folder);
    for (auto& other : ListFiles(folder))
        if (other != path && other.starts_with(ofThisName) && !other.ends_with(".new")) DeleteFile(other);
}
bool ReadKept(const std::string& key, std::string& bytes) {
    if (!Folder().empty()) return ReadFile(Folder() + "/" + key, bytes);
    auto found = Memory().find(key);
    if (found != Memory().end()) bytes = found->second;
    return found != Memory().end();
}
} // namespace

bool BundleCache::Has(std::string_view name, uint32_t checksum) {
    const std::string key = Key(name, checksum);
    return Folder().empty() ? Memory().contains(key) : FileExists(Folder() + "/" + key);
}
Held<Bundle> BundleCache::Open(const std::string& name, uint32_t checksum) {
    const std::string key = Key(name, checksum);
    std::string bytes;
    if (!ReadKept(key, bytes)) return nullptr;
    auto bundle = Fits(bytes, checksum) ? Bundle::Read(std::move(bytes), name) : nullptr;
    if (!bundle && !Memory().erase(key)) DeleteFile(Folder() + "/" + key);
    return bundle;
}
bool BundleCache::Clear() {
    Memory().clear();
    return Folder().empty() || !FolderExists(Folder()) || DeleteFolder(Folder());
}

struct BundleRequest::State {
    std::string address;
    std::string name; // empty if it bypasses the cache
    uint32_t checksum = 0;
    WebRequest web;
    bool sent = false, done = false;
    Held<Bundle> bundle;
    std::string error;
    Job writing;

    explicit State(std::string from) : address(std::move(from)), web(address) {}

    bool Take(const std::string& bytes) {
        if (!Fits(bytes, checksum)) {
            error = "The bundle " + address + " has another checksum than expected";
            return false;
        }
        bundle = Bundle::Read(bytes, name.empty() ? address.substr(address.find_last_of("/\\") + 1) : name);
        error = bundle ? "" : "There is no bundle at " + address;
        return bool(bundle);
    }
    void Keep(const std::string& bytes) {
        const std::string key = Key(name, checksum), folder = Folder();
        if (folder.empty())
            Memory()[key] = bytes;
        else
            writing = RunJob([=] { WriteKept(folder, key, bytes); });
    }
};

BundleRequest::BundleRequest(std::string address) : state_(std::make_unique<State>(std::move(address))) {}
BundleRequest::BundleRequest(std::string address, std::string name, uint32_t checksum)
    : BundleRequest(std::move(address)) {
    state_->name = std::move(name);
    state_->checksum = checksum;
}
BundleRequest::~BundleRequest() = default;

void BundleRequest::SetPatience(float seconds) { state_->web.SetPatience(seconds); }
void BundleRequest::SetRedirectLimit(int most) { state_->web.SetRedirectLimit(most); }

void BundleRequest::Send() {
    State& state = *state_;
    if (!state.name.empty()) state.bundle = BundleCache::Open(state.name, state.checksum);
    if (state.bundle) {
        state.done = true;
        return;
    }
    state.sent = true;
    state.web.Send();
}

bool BundleRequest::Done() {
    State& state = *state_;
    if (state.done) return state.writing.Done();
    if (!state.sent || !state.web.Done()) return false;
    state.done = true;
    state.error = state.web.Error();
    if (state.error.empty() && state.Take(state.web.Reply()) && !state.name.empty()) state.Keep(state.web.Reply());
    return state.writing.Done();
}

float BundleRequest::Progress() const { return state_->done ? 1 : state_->web.Progress(); }
int64_t BundleRequest::Status() const { return state_->web.Status(); }
const std::string& BundleRequest::Error() const { return state_->error; }
bool BundleRequest::NetworkError() const { return state_->sent && state_->web.NetworkError(); }
bool BundleRequest::TimedOut() const { return state_->web.TimedOut(); }
Held<Bundle> BundleRequest::Get() const { return state_->bundle; }

} // namespace engine
