#pragma once

#include "cstl/Singleton.h"
#include "game/ui/InputAdaptor.h"
#include "game/ui/InputCursor.h"
#include "game/ui/InputMap.h"

namespace ui {

/// Routes input to handlers once a frame: keys and swipes to the ordinary ones, then the cursor's codes to
/// the cursor handlers, the newest first. A handler may be both, and may call anything here while it is
/// served. UI thread only.
class InputProxy : public cstl::Singleton<InputProxy> {
public:
    static constexpr char const* logChannel = "ui.input";

    ~InputProxy();

    void update(float dt);

    InputMap& getInputMap() { return _map; }

    /// Adding is logged and ignored for a handler that is added already or has no codes. One that is taken
    /// away hears nothing more; added again before the end of the next update, it keeps its place.
    void addHandler(InputHandler& handler) { _add(handler, InputAdaptor::KeyRoute); }
    void delHandler(InputHandler& handler) { _del(handler, InputAdaptor::KeyRoute); }
    void addCursorHandler(InputHandler& handler) { _add(handler, InputAdaptor::CursorRoute); }
    void delCursorHandler(InputHandler& handler) { _del(handler, InputAdaptor::CursorRoute); }

    /// The setting "ui.default" as of the first call, which also runs an update of no time unless one is
    /// under way.
    bool isDefaultUi();

private:
    using Link = InputAdaptor::Link;
    using List = cstl::ExclusiveBidirectionalList<Link>;

    void _add(InputHandler& handler, InputAdaptor::Route route);
    void _del(InputHandler& handler, InputAdaptor::Route route);
    void _removeLeavers();
    /// Gives the link that followed.
    static Link* _unlist(List& list, Link& link);

    InputMap _map;
    InputCursor _cursor;
    List _lists[InputAdaptor::RouteCount];
    bool _isUpdating = false;
    std::optional<bool> _isDefaultUi;
};

} // namespace ui
