#pragma once

#include "cstl/RefObject.h"
#include "cstl/RefPtr.h"

namespace social {

/// The platform's way to its game centre. This platform has none.
class Connector : public cstl::RefObject {
public:
    class Listener {
    public:
        /// The result that means success.
        static constexpr int signedIn = 1;

        virtual void onLoginResult(int result) = 0;

    protected:
        ~Listener() = default;
    };

    /// For a platform that has a game centre.
    static inline cstl::RefPtr<Connector> (*makeConnector)() = nullptr;

    static bool isAvailable() { return makeConnector != nullptr; }
    /// Null unless available.
    static cstl::RefPtr<Connector> create() { return isAvailable() ? makeConnector() : nullptr; }

    /// The listener must outlive the connector.
    virtual void login(Listener& listener) = 0;

    /// In UTF-8.
    virtual char const* getPlayerName() const = 0;
    virtual char const* getPlayerId() const = 0;
};

} // namespace social
