#pragma once

#include "anim/TransitionConditionChecker.h"

#include <initializer_list>
#include <span>

namespace anim {

/// Combines several checkers, which it owns. They are asked in order, until the answer is known.
class ListConditionChecker final : public TransitionConditionChecker {
public:
    enum class Mode : uint32_t { All, Any };

    static constexpr uint32_t maxItems = 8;

    explicit ListConditionChecker(Mode listMode,
                                  std::initializer_list<TransitionConditionChecker*> checkers = {});
    explicit ListConditionChecker(datacompile::Input& in);
    ~ListConditionChecker() override;

    /// A full list answers false, and the checker stays the caller's.
    bool add(TransitionConditionChecker* checker);
    /// Gives the checker back to the caller. The last item takes its place.
    void remove(TransitionConditionChecker const* checker);

    rtti::TypeId typeId() const override { return rtti::typeId<ListConditionChecker>; }
    bool check(StateMachineNode const& machine, Transition const& transition) const override;

    /// Image hook: refuses null items and lists that hold themselves.
    bool _Validator() const;

    TransitionConditionChecker* items[maxItems];
    uint32_t count;
    Mode mode;

private:
    std::span<TransitionConditionChecker* const> _inUse() const { return {items, count}; }
    bool _fits(uint32_t& listsLeft) const;
};

IMAGE_LAYOUT(ListConditionChecker, 44, (items, 4), (count, 36), (mode, 40));

} // namespace anim
