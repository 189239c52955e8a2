#pragma once

#include "cstl/Singleton.h"
#include "math/Vector.h"

#include <atomic>
#include <cstdint>
#include <span>
#include <vector>

namespace debug {

/// One frame's debug draw commands. This build collects them and draws none. One thread adds them; the
/// loading screen's may end the frame meanwhile.
class Renderer : public cstl::Singleton<Renderer> {
public:
    enum class CommandType : uint32_t { Line2D = 2, Line = 12, Text = 14 };

    struct Command {
        math::Vector3 points[2] = {};
        CommandType type = CommandType::Line;
        uint32_t color = 0; ///< 0xAARRGGBB
        bool flag = false;
        bool secondFlag = false;
        char text[64] = {};
    };

    explicit Renderer(uint32_t capacity) : _commands(capacity) {}

    /// A command is dropped when the list is full, and a longer text is cut.
    void addLine(math::Vector3 const& from, math::Vector3 const& to, uint32_t color, bool flag = false);
    void addText(math::Vector3 const& position, char const* text, uint32_t color, bool flag = false);

    /// In the plane of the screen. Both do nothing without a `list`.
    static void addLine2D(Renderer* list, math::Vector2 const& from, math::Vector2 const& to, uint32_t color);
    /// Starts at the top, and goes counter-clockwise on a screen whose y grows downwards.
    static void addCircle2D(Renderer* list, math::Vector2 const& center, float radius, uint32_t color,
                            int segments);

    std::span<Command const> commands() const { return {_commands.data(), _count}; }

    /// Ends the frame: empties the list.
    void render() { _count = 0; }

private:
    void _add(Command const& command);

    std::vector<Command> _commands;
    std::atomic<uint32_t> _count = 0;
};

} // namespace debug
