#pragma once

#include "cstl/Singleton.h"
#include "game/social/Connector.h"

namespace gameSocial {

/// Signs the player in to the game centre. A start-up step owns it. UI thread only.
class Social final : public cstl::Singleton<Social>, private social::Connector::Listener {
public:
    /// Whether there is a game centre. Either way the scripts' event "onLoginCallback" follows.
    bool loginGameCenter();

private:
    void onLoginResult(int result) override;

    /// Null until the first sign-in.
    cstl::RefPtr<social::Connector> _connector;
};

} // namespace gameSocial
