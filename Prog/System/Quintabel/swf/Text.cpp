/*
 * Ties a text field to the TextState that each instance keeps for it: initState creates it, render
 * draws it, and releaseState destroys it and empties the slot.
 */
#include "swf/Text.h"

#include "datacompile/AutoRegister.h"
#include "swf/TextState.h"

DATACOMPILE_REGISTER(swf::Text);

namespace swf {

Text::Text(datacompile::Input& in) : Charaster(in) {
    in.relocateString(fontName);
    in.relocate(tabStops);
    in.record(this);
}

void Text::initState(StateBlock state) const {
    // A state that is already there is kept, so a second call leaks nothing.
    if (!getState(state)) {
        state.at<TextState*>(stateOffset) = mem::create<TextState>(mem::defaultPool(), *this);
    }
}

void Text::releaseState(StateBlock state) const {
    mem::destroy(mem::defaultPool(), std::exchange(state.at<TextState*>(stateOffset), nullptr));
}

void Text::render(StateBlock state, RenderContext const& context) const {
    if (TextState* const text = getState(state)) {
        text->render(context);
    }
}

} // namespace swf
