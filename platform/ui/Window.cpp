/*
 * Showing a window also raises it above the other popups, even if it was shown already; hiding it
 * leaves it in the scene's list.
 */
#include "platform/ui/Window.h"

#include "platform/ui/Scene.h"

namespace Tizen::Ui {

Window::Window() {
    Container::SetShowState(false);
}

void Window::SetShowState(bool isShown) {
    Container::SetShowState(isShown);
    if (isShown) {
        platform::Scene::instance().raisePopup(*this);
    }
}

} // namespace Tizen::Ui
