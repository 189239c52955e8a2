/*
 * Detaches a listener from its controllers one by one; each `_detachListener` shortens the list,
 * which ends the loop.
 */
#include "swf/MovieControllerListener.h"

#include "swf/MovieController.h"
#include "swf/PlayerLock.h"

namespace swf {

void MovieControllerListener::breakListenerLink() {
    PlayerLock const lock;
    while (MovieController* const controller = _controllers.first()) {
        controller->_detachListener();
    }
}

} // namespace swf
