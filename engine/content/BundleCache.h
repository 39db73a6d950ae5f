// Bundles fetched from the web, kept by name and checksum: whichever server has one, it is fetched only once. A new
// version takes the place of the older ones.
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
    static Held<Bundle> Open(const std::string& name, uint32_t checksum); // or none; a damaged copy is deleted
    static bool Clear();                                                  // false when something could not be deleted
};

class BundleRequest {
public:
    explicit BundleRequest(std::string address); // past the cache
    // Through the cache. A checksum (the CRC-32 of the whole bundle) of 0 checks nothing; a bundle with another
    // one is an error, and isn't kept.
    BundleRequest(std::string address, std::string name, uint32_t checksum);
    ~BundleRequest();
    BundleRequest(const BundleRequest&) = delete;

    // Before sending.
    void SetPatience(float seconds); // ends it once nothing has come for so long; 0 is never, as at first
    void SetRedirectLimit(int most);
    void Send();

    bool Done(); // the bundle is there, and in the cache
    float Progress() const;
    int64_t Status() const; // 0 for one from the cache
    const std::string& Error() const;
    bool NetworkError() const;
    bool TimedOut() const;
    Held<Bundle> Get() const; // none until done, and after an error

private:
    struct State;
    std::unique_ptr<State> state_;
};

} // namespace engine
