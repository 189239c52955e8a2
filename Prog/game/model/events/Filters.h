#pragma once

#include "game/model/Nodes.h"

namespace model::events {

/// Decides whether a handler hears an event. Made by `model::create`; its creator's until a handler takes it.
class BaseFilter : public cstl::SafeExclusiveBDList<BaseFilter>::Item, public cstl::HandleTarget<BaseFilter> {
public:
    virtual ~BaseFilter() = default;
    virtual bool accept(BaseNode* eventNode) const = 0;
};

/// Accepts an event by one of its parameters; never when the event lacks it.
class ParamFilter : public BaseFilter {
public:
    char const* getKey() const { return _name.orNull(); }
    bool accept(BaseNode* eventNode) const final;

protected:
    /// The name is copied. A filter without one accepts nothing.
    explicit ParamFilter(char const* name);

    virtual bool match(BaseNode* param) const = 0;

private:
    PooledText _name;
};

/// Which parameters pass, besides those equal to the filter's value. Only the sign counts.
enum FilterMode : int32_t { Filter_GOEqual = -1, Filter_Equal = 0, Filter_LOEqual = 1 };

/// Compares a parameter with a value, for T = int32_t, float, bool and char const*. A parameter of another
/// kind never passes. A NaN is lower than everything. Texts are copied and compared byte by byte; null is the
/// empty text.
template <class T>
class MatchFilter final : public ParamFilter {
public:
    MatchFilter(char const* name, T value, int32_t mode) : ParamFilter(name), _mode(mode) { setValue(value); }

    void setValue(T value);
    void setMode(int32_t mode) { _mode = mode; }

private:
    bool match(BaseNode* param) const override;

    std::conditional_t<std::is_pointer_v<T>, PooledText, T> _value{};
    int32_t _mode;
};

} // namespace model::events
