#include "debug/Renderer.h"

#include "str/CString.h"

#include <cmath>
#include <numbers>

namespace debug {

void Renderer::addLine(math::Vector3 const& from, math::Vector3 const& to, uint32_t color, bool flag) {
    _add({{from, to}, CommandType::Line, color, flag});
}

void Renderer::addText(math::Vector3 const& position, char const* text, uint32_t color, bool flag) {
    Command command{{position, position}, CommandType::Text, color, flag};
    str::copy(command.text, text ? text : "");
    _add(command);
}

void Renderer::addLine2D(Renderer* list, math::Vector2 const& from, math::Vector2 const& to, uint32_t color) {
    if (list) {
        list->_add({.points = {{from.x, from.y, 0}, {to.x, to.y, 0}},
                    .type = CommandType::Line2D,
                    .color = color,
                    .secondFlag = true});
    }
}

void Renderer::addCircle2D(Renderer* list, math::Vector2 const& center, float radius, uint32_t color,
                           int segments) {
    if (!list || segments < 1) {
        return;
    }
    double const step = double{360.0f / static_cast<float>(segments)} * std::numbers::pi / 180;
    auto const cosine = static_cast<float>(std::cos(step));
    auto const sine = static_cast<float>(std::sin(step));
    math::Vector2 offset(0, -radius);
    for (int segment = 0; segment < segments; ++segment) {
        math::Vector2 const next(offset.x * cosine + offset.y * sine, offset.y * cosine - offset.x * sine);
        addLine2D(list, center + offset, center + next, color);
        offset = next;
    }
}

void Renderer::_add(Command const& command) {
    if (_count < _commands.size()) {
        _commands[_count++] = command;
    }
}

} // namespace debug
