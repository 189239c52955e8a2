/*
 * Spawns a child with an edited environment and redirected output, then polls it until it ends.
 * `_status` is the shared state: empty while the child may run, and filled once it has been reaped
 * or could not be started. Waiting and signalling both go through isRunning, which does the
 * reaping.
 */
#include "tests/support/program/Process.h"

#include "tests/support/WaitUntil.h"

#include <gtest/gtest.h>

#include <csignal>
#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>

namespace support {
namespace {

/// Less than ctest's limit, so that a test can still show the output of a program that hangs.
constexpr std::chrono::seconds longestRun(240);

std::vector<std::string> environmentWith(Process::Variables const& variables) {
    std::vector<std::string> entries;
    for (char** entry = environ; *entry; ++entry) {
        std::string const text = *entry;
        // Inherited entries that the caller mentions are left out here, so a changed variable does
        // not appear twice and a removed one not at all.
        if (!variables.contains(text.substr(0, text.find('=')))) {
            entries.push_back(text);
        }
    }
    for (auto const& [name, value] : variables) {
        if (value) {
            entries.push_back(name + "=" + *value);
        }
    }
    return entries;
}

// The pointers borrow from `texts`, which must outlive their use. The closing null marks the end
// of the list for posix_spawnp.
std::vector<char*> pointersTo(std::vector<std::string> const& texts) {
    std::vector<char*> pointers;
    for (std::string const& text : texts) {
        pointers.push_back(const_cast<char*>(text.c_str()));
    }
    pointers.push_back(nullptr);
    return pointers;
}

} // namespace

Process::Process(std::vector<std::string> const& command, Variables const& variables,
                 std::string const& workingFolder, std::string const& outputPath) {
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    // The actions run in this order: a relative output path is resolved before the change of
    // folder, and standard error copies the output that is already redirected.
    posix_spawn_file_actions_addopen(&actions, STDOUT_FILENO, outputPath.c_str(),
                                     O_WRONLY | O_CREAT | O_TRUNC, 0600);
    posix_spawn_file_actions_adddup2(&actions, STDOUT_FILENO, STDERR_FILENO);
    posix_spawn_file_actions_addchdir_np(&actions, workingFolder.c_str());

    // Whoever started the tests in the background may have had them ignore some signals.
    sigset_t allSignals;
    sigfillset(&allSignals);
    posix_spawnattr_t attributes;
    posix_spawnattr_init(&attributes);
    posix_spawnattr_setflags(&attributes, POSIX_SPAWN_SETSIGDEF);
    posix_spawnattr_setsigdefault(&attributes, &allSignals);

    // The temporary strings and pointer lists last until the end of this full expression, so
    // through the call.
    if (posix_spawnp(&_id, command.front().c_str(), &actions, &attributes, pointersTo(command).data(),
                     pointersTo(environmentWith(variables)).data()) != 0) {
        ADD_FAILURE() << "cannot start " << command.front();
        // Counts as ended, so later calls neither wait for nor signal the id.
        _status = -1;
    }
    posix_spawnattr_destroy(&attributes);
    posix_spawn_file_actions_destroy(&actions);
}

Process::~Process() {
    // Killing first keeps the wait short, and the wait reaps the child so that no zombie remains.
    kill(SIGKILL);
    wait();
}

bool Process::isRunning() {
    int status = 0;
    // A child can be reaped only once, so the result is stored and waitpid is not asked again.
    if (!_status && waitpid(_id, &status, WNOHANG) == _id) {
        // A child ended by SIGKILL, signal 9, gives 137.
        _status = WIFEXITED(status) ? WEXITSTATUS(status) : 128 + WTERMSIG(status);
    }
    return !_status;
}

int Process::wait() {
    if (!waitUntil([this] { return !isRunning(); }, longestRun)) {
        ADD_FAILURE() << "the process does not end";
        kill(SIGKILL);
        waitpid(_id, nullptr, 0);
        _status = -1;
    }
    return *_status;
}

void Process::kill(int signal) {
    // A reaped id may already belong to another process, so it must not be signalled.
    if (isRunning()) {
        ::kill(_id, signal);
    }
}

} // namespace support
