#pragma once

#include <condition_variable>
#include <map>
#include <mutex>
#include <optional>
#include <string>
#include <thread>
#include <vector>

namespace quest::test {

/// A web server on loopback that answers as it is told, faults included.
class WebServer {
public:
    struct Page {
        std::string body;
        int status = 200;
        /// The length that the header tells. One above that of the body breaks the answer off.
        std::optional<size_t> announced;
        /// Answers only once so many requests are open at the same time.
        int together = 1;
        /// Where it is given, the whole answer as it goes over the line.
        std::string raw;
    };

    WebServer();
    ~WebServer();

    void put(const std::string& path, Page page);
    /// The address of a path, such as "/file.png".
    std::string address(const std::string& path = {}) const;
    /// What was asked for, with queries, in order.
    std::vector<std::string> asked();

private:
    void accept();
    void answer(int connection);
    std::optional<Page> find(const std::string& target);

    int socket_;
    int port_ = 0;
    std::mutex mutex_;
    std::condition_variable opened_;
    int open_ = 0;
    std::map<std::string, Page> pages_;
    std::vector<std::string> asked_;
    std::vector<std::thread> connections_;
    std::thread listener_;
};

}
