#pragma once

#include <atomic>
#include <functional>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

namespace ravoz::test {

// A small web server on the loopback address, for one test.
class HttpServer {
public:
    struct Reply {
        int status = 200;
        std::string body;
        long announced = -1;  // the length it promises; -1: the true one
        bool silent = false;  // takes the request and never answers
    };
    explicit HttpServer(std::function<Reply(const std::string& path)> answer);
    ~HttpServer();

    std::string url(const std::string& path) const;
    std::vector<std::string> asked() const;  // the paths, in order

private:
    void serve(int connection);

    std::function<Reply(const std::string&)> answer_;
    int socket_ = -1, port_ = 0;
    std::atomic<bool> closing_ = false;
    mutable std::mutex mutex_;
    std::vector<std::string> asked_;
    std::vector<std::jthread> talks_;
    std::jthread thread_;
};

}  // namespace ravoz::test
