/*
 * Serves pages to tests over real sockets. One thread accepts connections and starts another for
 * each, which reads the request, looks up its page and sends the answer. Pages, the list of
 * requests and the count of open ones are shared under mutex_, while connections_ belongs to the
 * accepting thread until that has been joined.
 */
#include "support/web_server.h"

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

namespace quest::test {

// The port stays 0 in the address, so the system picks a free one, and getsockname then tells
// which.
WebServer::WebServer() : socket_(socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0)) {
    sockaddr_in place = {};
    place.sin_family = AF_INET;
    place.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof place;
    if (bind(socket_, reinterpret_cast<sockaddr*>(&place), size) || listen(socket_, 64) ||
        getsockname(socket_, reinterpret_cast<sockaddr*>(&place), &size))
        throw std::runtime_error("no test server on loopback");
    port_ = ntohs(place.sin_port);
    listener_ = std::thread(&WebServer::accept, this);
}

WebServer::~WebServer() {
    // Wakes the accepting thread, whose accept4 then fails and ends its loop. It must be joined
    // before connections_ is walked, since it adds to that vector.
    shutdown(socket_, SHUT_RDWR);
    listener_.join();
    for (std::thread& connection : connections_) connection.join();
    close(socket_);
}

void WebServer::put(const std::string& path, Page page) {
    const std::lock_guard lock(mutex_);
    pages_[path] = std::move(page);
}

std::string WebServer::address(const std::string& path) const {
    return "http://127.0.0.1:" + std::to_string(port_) + path;
}

std::vector<std::string> WebServer::asked() {
    const std::lock_guard lock(mutex_);
    return asked_;
}

void WebServer::accept() {
    for (int connection; (connection = accept4(socket_, nullptr, nullptr, SOCK_CLOEXEC)) >= 0;)
        connections_.emplace_back(&WebServer::answer, this, connection);
}

void WebServer::answer(int connection) {
    std::string request;
    char buffer[4096];
    for (ssize_t count;
         request.find("\r\n\r\n") == request.npos && (count = read(connection, buffer, sizeof buffer)) > 0;)
        request.append(buffer, count);

    const size_t start = request.find(' ') + 1;
    const Page page =
        find(request.substr(start, request.find(' ', start) - start)).value_or(Page{"not here", 404});
    std::string answer = "HTTP/1.1 " + std::to_string(page.status) +
                         " Told\r\nConnection: close\r\nContent-Length: " +
                         std::to_string(page.announced.value_or(page.body.size())) + "\r\n\r\n" + page.body;
    if (!page.raw.empty()) answer = page.raw;
    for (size_t sent = 0; sent < answer.size();) {
        // May send only a part, hence the loop. MSG_NOSIGNAL turns a connection closed by the
        // client into an error here instead of a signal that ends the test program.
        const ssize_t count = send(connection, answer.data() + sent, answer.size() - sent, MSG_NOSIGNAL);
        if (count <= 0) break;
        sent += count;
    }
    close(connection);
}

std::optional<WebServer::Page> WebServer::find(const std::string& target) {
    std::unique_lock lock(mutex_);
    asked_.push_back(target);
    // The query is cut off for the lookup only; asked_ keeps it.
    const auto page = pages_.find(target.substr(0, target.find('?')));
    if (page == pages_.end()) return std::nullopt;
    ++open_;
    opened_.notify_all();
    // Waiting releases the lock, so other requests can get in. With together at 2, a first request
    // waits here until a second raises open_ to 2 and wakes it. After ten seconds the answer is a
    // 500.
    if (!opened_.wait_for(lock, std::chrono::seconds(10), [&] { return open_ >= page->second.together; }))
        return Page{"not enough requests at the same time", 500};
    return page->second;
}

}
