// Bundles fetched from the web, kept by address and version, so that each version is fetched only once.
//
//   BundleRequest request(address, version);
//   request.Send();
//   co_await Until([&] { return request.Done(); });
//   if (request.Error().empty()) bundle = request.Get();
#pragma once
#include "engine/content/Bundle.h"

#include <optional>

namespace engine {

class BundleCache {
public:
    static bool Ready() { return true; }
    static bool Has(std::string_view address, uint32_t version);
    static bool Clear(); // false when something could not be deleted
};

class BundleRequest {
public:
    explicit BundleRequest(std::string address); // past the cache
    // Through the cache. A checksum (the CRC-32 of the whole bundle) of 0 checks nothing.
    BundleRequest(std::string address, uint32_t version, uint32_t checksum = 0);
    ~BundleRequest();
    BundleRequest(const BundleRequest&) = delete;

    void SetTimeout(float seconds);  // cut to whole seconds; 0 is none, as at first
    void SetRedirectLimit(int most); // before sending
    void Send();

    bool Done(); // the bundle is there, and in the cache
    float Progress() const;
    int64_t Status() const; // 0 for one from the cache
    const std::string& Error() const;
    bool NetworkError() const;
    Held<Bundle> Get() const; // none until done, and after an error

private:
    struct State;
    std::unique_ptr<State> state_;
};

} // namespace engine
