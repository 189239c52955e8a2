#pragma once

#include "cstl/RefPtr.h"

namespace net::lobby {

class Room;

/// Whoever names a room holds it: the result slot, requests and answers on their way, and the lobby that is
/// in it.
using RoomPtr = cstl::RefPtr<Room>;

/// A room on the master server. A concrete lobby derives its own, with whatever else it knows about one.
class Room : public cstl::RefObject {
public:
    virtual bool isLocalUserOwner() const = 0;

    /// For the log.
    virtual char const* getDescription() const = 0;
};

} // namespace net::lobby
