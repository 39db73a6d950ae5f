// Bundles fetched from the web, kept by name and checksum: each is fetched only once, whichever server it comes from. A
// new version replaces older ones.
//
//   BundleRequest request(address, name, checksum);
//   request.Send();
//   co_await Until([&] { return request.Done(); });
//   if (request.Error().empty()) bundle = request.Get();
#pragma once
#include "engine/content/Bundle.h"

namespace engine {

class BundleCache {
public:
    static bool Ready() { return true; }
    static bool Has(std::string_view name, uint32_t checksum);
    static Held<Bundle> Open(const std::string& name, uint32_t checksum); // null if missing; deletes a damaged copy
    static bool Clear();                                                  // false if something couldn't be deleted
};

class BundleRequest {
public:
    explicit BundleRequest(std::string address); // bypasses the cache
    // Uses the cache. A checksum (the CRC-32 of the whole bundle) of 0 isn't checked; a bundle with a different one
    // is an error, and isn't kept.
    BundleRequest(std::string address, std::string name, uint32_t checksum);
    ~BundleRequest();
    BundleRequest(const BundleRequest&) = delete;

    // Call these before sending.
    void SetPatience(float seconds); // ends it when nothing has arrived for this long; 0, the default, is never
    void SetRedirectLimit(int most);
    void Send();

    bool Done(); // whether it has ended, and the bundle is written to the cache
    float Progress() const;
    int64_t Status() const; // 0 for one from the cache
    const std::string& Error() const;
    bool NetworkError() const;
    bool TimedOut() const;
    Held<Bundle> Get() const; // null until done, and after an error

private:
    struct State;
    std::unique_ptr<State> state_;
};

} // namespace engine
