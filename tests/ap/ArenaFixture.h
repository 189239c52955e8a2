#pragma once

#include "lua/bind/Namespace.h"
#include "tests/support/arena/Arena.h"
#include "tests/support/log/LogCapture.h"
#include "tests/support/vectors/VectorMatchers.h"

namespace ap {

using support::IsWithin;
using testing::ElementsAre;
using testing::IsEmpty;

/// Matches a position to a hundredth of a pixel.
inline auto IsAt(float x, float y) {
    return IsWithin(0.01f, math::Vector2(x, y));
}

class ArenaFixture : public testing::Test, protected support::Arena {
protected:
    ArenaFixture() {
        _heard.clear();
        lua::bind::Namespace(lua.state()).function("note", [](char const* text) { _heard.push_back(text); });
    }

    ~ArenaFixture() override {
        EXPECT_FALSE(log.contains("failed: ")) << "a handler raised an error\n" << log.text();
    }

    void run(std::string const& source) const { ASSERT_TRUE(lua.run(source)) << log.text(); }

    /// The object of the handle that a Lua expression gives.
    template <class T>
    T& get(std::string const& expression) const {
        T* const object = luax::toNative<T>(lua.evaluate(expression));
        if (!object) {
            ADD_FAILURE() << expression << " is no live handle\n" << log.text();
            std::abort();
        }
        return *object;
    }

    ActionPoint& point(std::string const& expression) const { return get<ActionPoint>(expression); }

    /// Gives list 1's listener methods that note their name and their plain arguments.
    void listenFor(std::initializer_list<std::string> events) const {
        for (std::string const& event : events) {
            run("function listener:" + event + R"((...)
                     local text = ')" +
                event + R"('
                     for _, value in ipairs({...}) do
                         text = type(value) == 'userdata' and text or text .. ' ' .. tostring(value)
                     end
                     note(text)
                 end)");
        }
    }

    /// What the scripts have passed to `note` since the last call.
    static std::vector<std::string> heard() { return std::exchange(_heard, {}); }

    support::LogCapture log;

private:
    static inline std::vector<std::string> _heard;
};

} // namespace ap
