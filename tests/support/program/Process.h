#pragma once

#include <map>
#include <optional>
#include <string>
#include <sys/types.h>
#include <vector>

namespace support {

/// A child process whose standard output and error go to one file. It is killed if it outlives this object.
class Process {
public:
    /// Changes to the test's own environment; nothing for a value removes the variable.
    using Variables = std::map<std::string, std::optional<std::string>>;

    Process(std::vector<std::string> const& command, Variables const& variables,
            std::string const& workingFolder, std::string const& outputPath);
    Process(Process const&) = delete;
    ~Process();

    pid_t id() const { return _id; }
    bool isRunning();
    /// Its exit status, or 128 plus the signal that ended it. One that hangs fails the test and is killed.
    int wait();
    void kill(int signal);

private:
    pid_t _id = -1;
    std::optional<int> _status;
};

} // namespace support
