#include "game/assets/files/WWWRequest.h"

#include "engine/io/Codec.h"
#include "engine/io/Files.h"
#include "game/assets/bundles/AssetDownloader.h"
#include "game/net/web/Addresses.h"

CLASS(WWWRequest, Base<Component>, Member<&WWWRequest::url>, Member<&WWWRequest::autoDestroy>);

static constexpr size_t LargestFile = 64 << 20;

// ---- the copies

std::string WWWCacheHelp::UrlToCachePath(const std::string& url) {
    if (AssetDownloader::CachePath().empty()) return "";
    const std::string folder = AssetDownloader::CachePath() + "/" + kWWWCacheFolderName;
    engine::CreateFolder(folder);
    return engine::PathInside(folder, engine::Sha1Hex(url));
}

bool WWWCacheHelp::HasCache(const std::string& url) {
    const std::string path = UrlToCachePath(url);
    if (engine::FileExists(path) && isFileOutOfDate(path)) {
        DeleteCache(url);
        return false;
    }
    return engine::FileExists(path);
}

bool WWWCacheHelp::isFileOutOfDate(const std::string& path) {
    return engine::DateTime::UtcNow().SecondsSince(engine::LastWriteUtc(path)) > kWWWCacheHours * 3600;
}

bool WWWCacheHelp::WriteCache(const std::string& url, std::string_view bytes) {
    const std::string path = UrlToCachePath(url);
    if (path.empty()) return false;
    if (engine::WriteFile(path, bytes)) return true;
    engine::LogError("cannot write {0}", path);
    return false;
}

bool WWWCacheHelp::DeleteCache(const std::string& url) { return engine::DeleteFile(UrlToCachePath(url)); }

std::string WWWCacheHelp::strToBase64(std::string_view text) { return engine::Base64Encode(text); }

std::string WWWCacheHelp::base64ToStr(std::string_view base64) {
    std::string text;
    engine::Base64Decode(base64, text);
    return text;
}

std::string WWWCacheHelp::GetWWWURI(const std::string& path) {
#if defined(_WIN32)
    constexpr const char* prefix = "file:///";
#elif defined(__ANDROID__)
    constexpr const char* prefix = "jar:file://";
#else
    constexpr const char* prefix = "file://";
#endif
    return path.starts_with(prefix) ? path : prefix + path;
}

// ---- one request

WWWRequest& WWWRequest::Make(const std::string& url, bool autoDestroy) {
    auto& request = SceneObject::Make("WWWRequest").Add<WWWRequest>();
    request.url = url;
    request.autoDestroy = autoDestroy;
    return request;
}

bool WWWRequest::HasCache() const { return WWWCacheHelp::HasCache(url); }
std::string WWWRequest::CacheUrl() const { return engine::FileAddress(WWWCacheHelp::UrlToCachePath(url)); }

engine::DateTime WWWRequest::Date() const {
    engine::DateTime date;
    if (IsDone()) engine::DateTime::Parse(www->ReplyHeader("DATE"), date);
    return date;
}

Routine WWWRequest::WaitWWWFinished() {
    co_await Until([this] { return IsDone() || completed_; });
}

void WWWRequest::Start() { StartRoutine(Run()); }

Routine WWWRequest::Run() {
    const bool isAddress = IsWebAddress(url);
    m_isUseCache = isAddress && HasCache();
    if (!isAddress) {
        engine::LogError("This is not a web address: {0}", url);
        status = Status::ERROR;
    } else if (m_isUseCache || IsReachable(url)) {
        co_await Download(m_isUseCache ? CacheUrl() : url);
    } else {
        status = Status::ERROR_NotReachable;
    }
    Complete();
    if (!autoDestroy) co_return;
    co_await Seconds(1);
    Destroy(&Owner());
}

Routine WWWRequest::Download(std::string source) {
    engine::LogInfo("DownloadForm uri: {0}", source);
    www = std::make_unique<engine::WebRequest>(source);
    www->SetPatience(AssetDownloader::DOWNLOAD_TIMEOUT);
    www->SetReplyLimit(LargestFile);
    www->Send();
    co_await WaitWWWFinished();
    status = www->Error().empty() ? Status::SUCCESS : Status::ERROR;
    if (status == Status::ERROR)
        engine::LogError("{0}", www->Error());
    else if (!m_isUseCache)
        WWWCacheHelp::WriteCache(url, www->Reply());
}

void WWWRequest::Complete() {
    completed_ = true;
    std::exchange(OnComplete, {}).Guarded("the end of a download", *this);
}

void WWWRequest::OnDestroy() {
    if (www && !completed_) {
        status = Status::ERROR;
        Complete();
    }
    www = nullptr;
}
