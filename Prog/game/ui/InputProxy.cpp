/*
 * Runs the frame: the map and the cursor are brought up to date first, then the two lists of links
 * are walked, and links that were marked during the walks are unlisted at the end. Adding and
 * deleting therefore mostly change flags, and `_removeLeavers` does the actual removal.
 */
#include "game/ui/InputProxy.h"

#include "cstl/Saturate.h"
#include "game/ui/InputHandler.h"
#include "ovs/Settings.h"

namespace ui {
namespace {

constexpr char const* defaultUiSetting = "ui.default";

} // namespace

InputProxy::~InputProxy() {
    for (List& list : _lists) {
        while (!list.empty()) {
            _unlist(list, *list.first());
        }
    }
}

void InputProxy::update(float dt) {
    // A handler can get here again through `isDefaultUi`. The inner call returns at once and
    // leaves the flag to the outer one.
    if (std::exchange(_isUpdating, true)) {
        return;
    }
    _map.update(dt);
    _cursor.update(cstl::saturate<uint32_t>(dt * 1000));
    // Nothing leaves a list during these walks, and what is added lies behind them.
    for (Link& link : _lists[InputAdaptor::KeyRoute]) {
        link.adaptor._dispatchKeys(_map, _cursor);
    }
    for (Link& link : _lists[InputAdaptor::CursorRoute]) {
        link.adaptor._dispatchCursor(_cursor);
    }
    _removeLeavers();
    _isUpdating = false;
}

void InputProxy::_add(InputHandler& handler, InputAdaptor::Route route) {
    Link& link = handler.getAdaptor()._links[route];
    if (!link.isListed && link.adaptor.hasInputCodes()) {
        _lists[route].push_front(link);
        link.isListed = true;
    } else if (!link.isLeaving) {
        OVS_LOG_WARNING(logChannel)
            << "InputProxy::addHandler() handler was already added or has no input codes";
    }
    // A leaving link is still listed, so adding it again takes neither branch above and only
    // cancels the removal.
    link.isLeaving = false;
}

void InputProxy::_del(InputHandler& handler, InputAdaptor::Route route) {
    Link& link = handler.getAdaptor()._links[route];
    // For a handler that was never added this stays false, so deleting it has no effect.
    link.isLeaving = link.isListed;
}

void InputProxy::_removeLeavers() {
    for (List& list : _lists) {
        for (Link* link = list.first(); link;) {
            link = link->adaptor._isServed(*link) ? List::next(*link) : _unlist(list, *link);
        }
    }
}

InputProxy::Link* InputProxy::_unlist(List& list, Link& link) {
    Link* const next = list.erase(link);
    link.isListed = false;
    link.isLeaving = false;
    // Comes last, because the link is part of the adaptor and may be destroyed with it; the next
    // link was taken before.
    link.adaptor._deleteIfUnused();
    return next;
}

bool InputProxy::isDefaultUi() {
    if (!_isDefaultUi) {
        int value = 0;
        ovssSetDefault(ovssCreateKeyInt(nullptr, defaultUiSetting), value);
        ovssReadInt(nullptr, defaultUiSetting, &value);
        // Set before the update, so a handler that asks during it gets the stored answer.
        _isDefaultUi = value != 0;
        update(0);
    }
    return *_isDefaultUi;
}

} // namespace ui
