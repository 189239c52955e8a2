#pragma once

namespace net::core::detail {

/// Ends and closes a connection without cutting off what was sent last. Returns at once.
///
/// To close a socket for which bytes still come resets the connection, and the peer then never gets the rest.
/// So only the sending side ends at first, and a thread drops what comes until the peer has ended too, but
/// for no more than a second. The end of the program waits for that.
void closeGently(int descriptor);

} // namespace net::core::detail
