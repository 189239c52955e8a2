/*
 * Creates a handler's adaptor, and detaches it before offering it for deletion.
 */
#include "game/ui/InputHandler.h"

#include "game/ui/InputAdaptor.h"

namespace ui {

InputHandler::InputHandler() : _adaptor(new InputAdaptor(*this)) {}

InputHandler::~InputHandler() {
    _adaptor->_handler = nullptr;
    _adaptor->_deleteIfUnused();
}

} // namespace ui
