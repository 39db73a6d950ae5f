// Fetches one file by its address, such as a picture that a server names, and keeps a copy for 300 hours.
//
//   WWWRequest::Make(address, true).OnComplete.Add({this, [this](WWWRequest& request) {
//       if (request.status == WWWRequest::Status::SUCCESS) Show(request.www->Reply());
//   }});
#pragma once
#include "engine/base/DateTime.h"
#include "engine/io/WebRequest.h"
#include "game/Common.h"

class WWWRequest : public Component {
public:
    enum class Status { SUCCESS, ERROR_NotReachable, ERROR };

    // It starts in its first frame. With `autoDestroy` it is destroyed a second after its end.
    static WWWRequest& Make(const std::string& url, bool autoDestroy);

    bool IsDone() const { return www && www->Done(); }
    float Progress() const { return www ? www->Progress() : 0; }
    engine::DateTime Date() const; // the reply's own date, or "not set"
    bool HasCache() const;
    std::string CacheUrl() const;
    bool isUseCache() const { return m_isUseCache; }
    Routine WaitWWWFinished();

    void Start() override;
    void OnDestroy() override; // an unfinished request ends as an error

    std::string url;
    bool autoDestroy = false;
    Signal<WWWRequest&> OnComplete; // called once
    std::unique_ptr<engine::WebRequest> www;
    Status status = Status::SUCCESS;

private:
    Routine Run();
    Routine Download(std::string source);
    void Complete();

    bool m_isUseCache = false, completed_ = false;
};

// The copies, each in a file named after the digest of its address.
class WWWCacheHelp {
public:
    static constexpr const char* kWWWCacheFolderName = "WWWRequestCache";
    static constexpr double kWWWCacheHours = 300;

    static std::string UrlToCachePath(const std::string& url); // "" for a client that stores nothing
    static bool HasCache(const std::string& url);              // deletes one that is out of date
    static bool isFileOutOfDate(const std::string& path);
    static bool WriteCache(const std::string& url, std::string_view bytes);
    static bool DeleteCache(const std::string& url);

    static std::string strToBase64(std::string_view text);
    static std::string base64ToStr(std::string_view base64);
    static std::string GetWWWURI(const std::string& path); // the address of a local file
};
