#pragma once

#include "anim/ParameterHolder.h"

namespace anim {

/// A tunable field: a constant, or a parameter of the network that is read afresh at every use.
template <class T>
struct Accessor {
    DECLARE_TYPE_ID(Accessor, rtti::templateId("anim::Accessor", rtti::typeId<T>));

    /// Which parameter.
    struct _Pair {
        DECLARE_TYPE_ID(_Pair, rtti::templateId("anim::Accessor::_Pair", rtti::typeId<T>));

        _Pair(ParameterHolder<T>* holder, uint32_t index) : holder(holder), index(index) {}
        explicit _Pair(datacompile::Input& in);

        ParameterHolder<T>* holder;
        uint32_t index;
    };

    Accessor(T constant = T()) : parameter(nullptr, 0), value(constant), useParam(false) {}
    /// `holder` must outlive the accessor.
    Accessor(ParameterHolder<T>& holder, uint32_t index)
        : parameter(&holder, index), value(), useParam(true) {}

    /// Images and instances hold accessors of `float` and `unsigned` only.
    explicit Accessor(datacompile::Input& in);
    Accessor(Accessor const& source, datainstance::PointerTranslator& translator);
    void destroyMembers(datainstance::PointerTranslator& translator);

    T const& get() const { return useParam ? parameter.holder->valueAt(parameter.index) : value; }

    /// Image hook.
    bool _Validator() const {
        return !useParam || (parameter.holder && parameter.index < parameter.holder->count);
    }

    _Pair parameter;
    T value;
    uint8_t useParam;
};

extern template struct Accessor<float>;
extern template struct Accessor<unsigned>;

IMAGE_LAYOUT(Accessor<float>, 16, (parameter, 0), (value, 8), (useParam, 12));
IMAGE_LAYOUT(Accessor<float>::_Pair, 8, (holder, 0), (index, 4));

} // namespace anim
