/*
 * Runs an action in a forked child, so that a signal can end it while the test lives on and reads
 * the cause from the exit status.
 */
#include "support/kill.h"

#include <csignal>
#include <filesystem>
#include <stdexcept>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

namespace quest::test {

bool killedDuring(const std::function<void()>& action) {
    const std::filesystem::directory_iterator threads("/proc/self/task");
    if (std::distance(begin(threads), end(threads)) > 1)
        throw std::logic_error("another thread runs while a test makes a process to be killed");
    const pid_t child = fork();
    if (child == 0) {
        action();
        // Leaves without the exit handlers and static destructors that the child copied from the
        // test program.
        _exit(0);
    }
    int status = 0;
    waitpid(child, &status, 0);
    return WIFSIGNALED(status);
}

bool killedWhileWriting(size_t bytes, const std::function<void()>& action) {
    return killedDuring([&] {
        const rlimit limit = {bytes, bytes};
        setrlimit(RLIMIT_FSIZE, &limit);
        // An ignored SIGXFSZ would only make the write fail; the default ends the process.
        std::signal(SIGXFSZ, SIG_DFL);
        action();
    });
}

}
