/*
 * Forks a Python script and talks to it over one socket pair that serves as both its input and its
 * output. The constructor starts it, readLine() and writeLine() exchange text, and finish() closes
 * the input and collects the exit status. A process id of -1 means that there is nothing to wait
 * for.
 */
#include "tests/support/python_peer/PythonPeer.h"

#include "tests/support/BuildPaths.h"

#include <csignal>
#include <cstdlib>
#include <sys/prctl.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>
#include <utility>

namespace support {

PythonPeer::PythonPeer(std::string const& script, std::vector<std::string> const& arguments) {
    std::string const root = std::string(sourceDir) + "/";
    // Unbuffered, and leaving no byte code in the source tree.
    std::vector<std::string> words{
        "env", "PYTHONPATH=" + root + "tests/support/peers", python, "-u", "-B", root + script};
    words.insert(words.end(), arguments.begin(), arguments.end());
    // These point into `words`, which must stay unchanged until execvp.
    std::vector<char*> argv;
    for (std::string& word : words) {
        argv.push_back(word.data());
    }
    argv.push_back(nullptr);

    int ends[2];
    if (socketpair(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0, ends) != 0) {
        return;
    }
    _process = fork();
    if (_process == 0) {
        // A test that crashes must not leave its peer behind.
        prctl(PR_SET_PDEATHSIG, SIGKILL);
        dup2(ends[1], STDIN_FILENO);
        dup2(ends[1], STDOUT_FILENO);
        execvp(argv[0], argv.data());
        _exit(EXIT_FAILURE);
    }
    // With this end still open here, readLine() would not notice that the script has ended.
    close(ends[1]);
    _channel = ends[0];
}

PythonPeer::~PythonPeer() {
    // This matters after finish() too, which leaves -1: kill(-1) would signal every process it
    // may.
    if (_process > 0) {
        kill(_process, SIGKILL);
        finish();
    }
    close(_channel);
}

std::string PythonPeer::readLine() {
    while (_unread.find('\n') == _unread.npos) {
        char buffer[4096];
        ssize_t const count = TEMP_FAILURE_RETRY(read(_channel, buffer, sizeof(buffer)));
        if (count <= 0) {
            return std::exchange(_unread, {});
        }
        _unread.append(buffer, count);
    }
    // Bytes after the newline wait for the next call: "ab\ncd" gives "ab" and keeps "cd".
    std::string line = _unread.substr(0, _unread.find('\n'));
    _unread.erase(0, line.size() + 1);
    return line;
}

uint16_t PythonPeer::readPort() {
    return static_cast<uint16_t>(std::atoi(readLine().c_str()));
}

void PythonPeer::writeLine(std::string const& line) {
    std::string const text = line + "\n";
    // Without MSG_NOSIGNAL, writing to a script that has ended would kill the test with SIGPIPE.
    TEMP_FAILURE_RETRY(send(_channel, text.data(), text.size(), MSG_NOSIGNAL));
}

int PythonPeer::finish() {
    // The script sees the end of its input, while its output can still be read.
    shutdown(_channel, SHUT_WR);
    pid_t const process = std::exchange(_process, -1);
    int status = 0;
    if (process <= 0 || TEMP_FAILURE_RETRY(waitpid(process, &status, 0)) != process) {
        return -1;
    }
    return WIFEXITED(status) ? WEXITSTATUS(status) : -1;
}

} // namespace support
