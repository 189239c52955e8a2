#pragma once

#include "cstl/ExclusiveBidirectionalList.h"
#include "cstl/VectorFixArray.h"
#include "game/ui/CursorTarget.h"
#include "game/ui/InputCodes.h"

namespace ui {

class InputHandler;
class InputMap;

/// Says what one handler listens to, and calls it. It lives until both its handler and the proxy have let go
/// of it, so it outlasts a handler that is destroyed while it is being served. UI thread only.
class InputAdaptor : public cstl::HandleTarget<InputAdaptor> {
public:
    /// The virtual device; at first all.
    void setDevice(uint32_t device) { _device = device; }
    uint32_t getDevice() const { return _device; }
    /// A `StateCode`.
    void setState(int state) { _state = state; }
    int getState() const { return _state; }

    /// The codes are served in the order of this list, which at first has them all.
    void addInputCode(int code);
    /// The last one takes its place.
    void delInputCode(int code);
    void clearCodes() { _codes.clear(); }
    bool hasInputCodes() const { return !_codes.empty(); }

    /// Watches the characters of an instance whose names contain `name`. A second call is logged and replaces
    /// the first.
    void addFlashInstanceCharacterHandler(swf::FlashInstance* instance, char const* name);
    /// Watches a rectangle in their place. It is given in unit screen coordinates, and kept in pixels.
    void setCursorRect(float left, float top, float right, float bottom);
    void clearCursorRect() { _target.setRectangle(std::nullopt); }

    /// Whether it is being served as an ordinary handler, and as a cursor handler.
    bool isValid() const { return _isServed(_links[KeyRoute]); }
    bool isValidCursor() const { return _isServed(_links[CursorRoute]); }

private:
    friend InputHandler;
    friend class InputProxy;

    /// The proxy's two lists.
    enum Route { KeyRoute, CursorRoute, RouteCount };

    /// The adaptor's place in one of them.
    struct Link : cstl::ExclusiveBidirectionalList<Link>::Item {
        explicit Link(InputAdaptor& adaptor) : adaptor(adaptor) {}

        InputAdaptor& adaptor;
        bool isListed = false;
        /// It stays listed until the end of an update.
        bool isLeaving = false;
    };

    explicit InputAdaptor(InputHandler& handler);
    ~InputAdaptor() = default;

    bool _isServed(Link const& link) const { return _handler && link.isListed && !link.isLeaving; }
    void _deleteIfUnused();

    /// Both stop as soon as the adaptor is no longer served on their route.
    void _dispatchKeys(InputMap const& map, InputCursor const& cursor);
    void _dispatchCursor(InputCursor const& cursor);

    /// Null once it is destroyed.
    InputHandler* _handler;
    Link _links[RouteCount]{Link(*this), Link(*this)};
    uint32_t _device = VirtualDeviceId_All;
    int _state = StateCode_SingleFront;
    cstl::VectorFixArray<int, InputCode_Count> _codes;
    CursorTarget _target;
};

} // namespace ui
