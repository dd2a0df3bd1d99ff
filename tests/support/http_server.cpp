/*
 * Answers HTTP requests on a loopback port with whatever a test's function returns. One thread
 * accepts connections and gives each its own thread, which reads the request, notes the path and
 * sends one reply. The flag closing_ ends their waiting, and the mutex guards the list of paths.
 */
#include "support/http_server.h"

#include <arpa/inet.h>
#include <netinet/in.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <stdexcept>

namespace ravoz::test {

HttpServer::HttpServer(std::function<Reply(const std::string&)> answer)
    : answer_(std::move(answer)) {
    socket_ = ::socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t length = sizeof address;
    auto* plain = reinterpret_cast<sockaddr*>(&address);
    // The port is still 0 here, so the system picks a free one, and getsockname tells which.
    if (::bind(socket_, plain, length) != 0 || ::listen(socket_, 16) != 0 ||
        ::getsockname(socket_, plain, &length) != 0)
        throw std::runtime_error("the test's server cannot listen");
    port_ = ntohs(address.sin_port);
    thread_ = std::jthread([this] {
        while (!closing_) {
            pollfd waiting{socket_, POLLIN, 0};
            // Waits 20 ms at most, so that closing_ is soon noticed.
            if (::poll(&waiting, 1, 20) <= 0) continue;
            const int connection = ::accept(socket_, nullptr, nullptr);
            if (connection >= 0) talks_.emplace_back([this, connection] { serve(connection); });
        }
    });
}

HttpServer::~HttpServer() {
    closing_ = true;
    // The accepting thread goes first, as it alone adds to talks_. Clearing that then joins the
    // connections' threads.
    thread_.join();
    talks_.clear();
    ::close(socket_);
}

void HttpServer::serve(int connection) {
    std::string request;
    // An empty line ends the head of a request. It may arrive in several parts.
    while (!closing_ && request.find("\r\n\r\n") == std::string::npos) {
        pollfd waiting{connection, POLLIN, 0};
        if (::poll(&waiting, 1, 20) <= 0) continue;
        char part[2048];
        const ssize_t count = ::read(connection, part, sizeof part);
        if (count <= 0) break;
        request.append(part, static_cast<std::size_t>(count));
    }
    // "GET /a.png HTTP/1.1" gives "/a.png", the text between the first two spaces.
    const std::size_t start = request.find(' ') + 1;
    const std::string path = request.substr(start, request.find(' ', start) - start);
    {
        // Released before answer_ runs, so that answer_ may call asked().
        const std::scoped_lock lock(mutex_);
        asked_.push_back(path);
    }
    const Reply reply = answer_(path);
    while (reply.silent && !closing_) ::usleep(5000);
    if (!reply.silent) {
        // Announcing more than the body holds imitates a download that breaks off.
        const long length =
            reply.announced < 0 ? static_cast<long>(reply.body.size()) : reply.announced;
        const std::string text = "HTTP/1.1 " + std::to_string(reply.status) +
                                 " -\r\nContent-Length: " + std::to_string(length) +
                                 "\r\nConnection: close\r\n\r\n" + reply.body;
        // Without MSG_NOSIGNAL, a client that has hung up could end the whole test with SIGPIPE.
        [[maybe_unused]] const ssize_t sent =
            ::send(connection, text.data(), text.size(), MSG_NOSIGNAL);
    }
    ::close(connection);
}

std::string HttpServer::url(const std::string& path) const {
    return "http://127.0.0.1:" + std::to_string(port_) + path;
}

std::vector<std::string> HttpServer::asked() const {
    const std::scoped_lock lock(mutex_);
    return asked_;
}

}  // namespace ravoz::test
