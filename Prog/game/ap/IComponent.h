#pragma once

#include "cstl/DeferredDeletion.h"
#include "cstl/SafeExclusiveBDList.h"
#include "game/ap/ComponentCode.h"
#include "luax/Object.h"
#include "mem/New.h"

#include <memory>

namespace ap {

class ActionPoint;

/// One aspect of an action point's behaviour. A `ComponentPtr` owns it. UI thread only.
///
/// Scripts can call a component that belongs to no point yet, so none takes its point for granted.
class IComponent : public cstl::DeferredDeletion, public cstl::SafeExclusiveBDList<IComponent>::Item {
public:
    ~IComponent() override = default;

    virtual void attach(ActionPoint* point) { _point = point; }
    virtual ComponentCode getCode() const = 0;
    virtual ComponentKind getKind() const = 0;

    /// Scripts choose the codes of some components, and may choose one of another kind.
    bool hasCodeOfOwnKind() const { return kindOf(getCode()) == getKind(); }

    /// Leaves the point and kills the scripts' handles. The memory goes now, or once the event that the
    /// component is raising has returned.
    void retire();

protected:
    /// Calls the method `name` of the listener of the point's list, with the point and, unless it is empty,
    /// `detail`. False when there was nobody to call.
    ///
    /// The listener may replace the component: raise last, or hold a `UseScope`.
    bool _raise(char const* name, luax::Object const& detail = {});

    /// Null before `attach` and after `retire`.
    ActionPoint* _point = nullptr;

private:
    void _deleteNow() final;
};

/// The base of each kind's interface.
template <ComponentKind Kind>
class ComponentOfKind : public IComponent {
public:
    static constexpr ComponentKind kind = Kind;

    ComponentKind getKind() const final { return Kind; }
};

struct RetireComponent {
    void operator()(IComponent* component) const { component->retire(); }
};

template <class T = IComponent>
using ComponentPtr = std::unique_ptr<T, RetireComponent>;

/// Empty when memory has run out.
template <class T, class... Args>
[[nodiscard]] ComponentPtr<T> makeComponent(Args&&... args) {
    return ComponentPtr<T>(mem::create<T>(mem::defaultPool(), std::forward<Args>(args)...));
}

} // namespace ap
