// One web API call, as every web callback receives it. Most are created and run by HttpRequestManager.
//
//   if (request->isError()) return TextTips(NoNetwork);
//   Response_GetBase reply;
//   engine::FromJson(request->text(), reply);
//
// The reply to a queued request can be read for one second after its end.
#pragma once
#include "engine/io/WebRequest.h"
#include "game/Common.h"

namespace TolvanEngine::Net {

using FieldMap = OrderedMap<std::string, std::string>;

class HttpRequest : public std::enable_shared_from_this<HttpRequest> { // always held by a Ptr
public:
    using OutlivesRoutines = void; // its routine keeps it alive
    using FinishedDelegate = Action<Ptr<HttpRequest>>;
    static constexpr float timeout = 25; // seconds
    static constexpr const char *kHttpVerbTexture = "GET_TEXTURE", *kHttpVerbAudioClip = "GET_AUDIO_CLIP";

    // The request runs on `owner`. If that is destroyed, it ends without an answer.
    HttpRequest(Component* owner, std::string address, float seconds = timeout);
    HttpRequest(Component* owner, const std::string& address, const std::string& suffix);
    HttpRequest(Component* owner, const std::string& address, const FieldMap& query);

    // ---- before it starts
    void AddHeader(const std::string& name, const std::string& value); // throws if the name is there already
    void AddData(const std::string& field, const std::string& value);
    void AddRangeData(const FieldMap& fields);
    void AddBinaryData(const std::string& field, const std::string& bytes, const std::string& fileName = "",
                       const std::string& mediaType = "");
    FieldMap& Headers() { return mHeaders; }
    float Timeout() const { return timeOut; }
    void SetTimeout(float seconds) { timeOut = seconds; }
    void SetOnDone(FinishedDelegate callback) { mOnDone = std::move(callback); }
    void SetOnFail(FinishedDelegate callback) { mOnFail = std::move(callback); }
    void SetOnDisposed(FinishedDelegate callback) { mOnDisposed = std::move(callback); }

    // Starts it. Exactly one of the three callbacks is called, in a later frame.
    void Request();

    // ---- its end
    bool IsDone() const { return m_isDone; }
    bool KeepWaiting() const { return !m_isDone; }
    bool isError() const; // anything but a complete reply with the status 200
    int64_t responseCode() const { return www ? www->Status() : 0; }
    std::string error() const { return www ? www->Error() : "no address"; }
    std::string text() const { return www ? www->Reply() : ""; } // also the bytes of a picture or a sound
    void Dispose();

    // ---- addresses. Values are percent-encoded.
    static Routine CheckConnection(std::string address, Action<bool> reached);
    static std::string CreateURL(const std::vector<std::string>& parts, const std::string& extension = "",
                                 const FieldMap& fields = {});
    static std::string ResetCache(const std::string& address); // adds a random number, so that no cache answers

    std::string RequestCode; // the name of the call: "API_Login"
    FinishedDelegate mOnDone, mOnFail, mOnDisposed;
    Ref<Component> owner;
    std::shared_ptr<engine::WebRequest> www; // null before the start, and without an address
    std::string method = "GET";
    int audioType = 0;
    engine::WebForm wwwFrom;
    FieldMap mHeaders;
    std::string url;
    float timeOut;
    bool mDisposed = false, m_isDone = false;
    float PingTime = 0; // seconds from its start to its end
    struct Members;

private:
    Routine Run();
    void Send();
    Routine CheckTimeout();
};

} // namespace TolvanEngine::Net

using TolvanEngine::Net::HttpRequest;
