#pragma once

#include <cstdint>
#include <string>
#include <sys/types.h>
#include <vector>

namespace support {

/// A Python script that runs beside a test, usually as the other end of a connection. The two talk in lines
/// through the script's standard input and output. It is killed at the end of the scope if it still runs.
/// The script can import the modules of tests/support/peers.
///
///     support::PythonPeer server("tests/net/peer.py", {"reset"});
///     connectTo(server.readPort());
///     EXPECT_EQ(server.finish(), 0);
class PythonPeer {
public:
    /// `script` is relative to the root of the source tree.
    explicit PythonPeer(std::string const& script, std::vector<std::string> const& arguments = {});
    ~PythonPeer();
    PythonPeer(PythonPeer const&) = delete;
    PythonPeer& operator=(PythonPeer const&) = delete;

    /// Waits for the next line that the script prints; empty when it has ended instead.
    std::string readLine();

    /// For a server that binds port 0 and prints what it got; 0 when it has ended instead.
    uint16_t readPort();

    void writeLine(std::string const& line);

    /// Closes the script's input, waits for it to end and gives its exit status; -1 when it did not exit.
    int finish();

private:
    pid_t _process = -1;
    int _channel = -1;
    std::string _unread;
};

} // namespace support
