#include "debug/Renderer.h"

#include "str/CString.h"

namespace debug {

void Renderer::addLine(math::Vector3 const& from, math::Vector3 const& to, uint32_t color, bool flag) {
    _add({{from, to}, CommandType::Line, color, flag});
}

void Renderer::addText(math::Vector3 const& position, char const* text, uint32_t color, bool flag) {
    Command command{{position, position}, CommandType::Text, color, flag};
    str::copy(command.text, text ? text : "");
    _add(command);
}

void Renderer::_add(Command const& command) {
    if (_count < _commands.size()) {
        _commands[_count++] = command;
    }
}

} // namespace debug
