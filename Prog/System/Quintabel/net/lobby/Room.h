#pragma once

namespace net::lobby {

/// A room on the master server. A concrete lobby derives its own, with whatever else it knows about one.
class Room {
public:
    virtual ~Room() = default;

    virtual bool isLocalUserOwner() const = 0;

    /// For the log.
    virtual char const* getDescription() const = 0;
};

} // namespace net::lobby
