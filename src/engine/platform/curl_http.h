#pragma once

#include "engine/http.h"

#include <memory>
#include <vector>

namespace ravoz {

// HTTP by libcurl. Transfers go on a little at every frame's start and never wait.
class CurlHttp : public Http {
public:
    CurlHttp();
    ~CurlHttp() override;

    Handle get(Scope& scope, std::string url, std::function<void(const HttpAnswer&)> done,
               Millis timeout = 10s) override;
    Handle download(Scope& scope, std::string url, std::filesystem::path target,
                    std::function<void(const HttpAnswer&)> done, Millis timeout = 60s) override;
    void step() override;

private:
    struct Transfer;
    Handle start(Scope& scope, std::shared_ptr<Transfer> transfer, const std::string& url,
                 Millis timeout);
    void finish(Transfer& transfer, bool whole);

    void* multi_ = nullptr;  // curl's own type
    std::vector<std::shared_ptr<Transfer>> transfers_;
};

}  // namespace ravoz
