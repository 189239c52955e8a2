#pragma once

#include "anim/ParameterHolder.h"

namespace anim {

/// All the parameters of one network, which owns it.
struct GlobalParameterHolder {
    /// The room that a new set has for each kind.
    static constexpr uint32_t maxParameters = 100;

    GlobalParameterHolder() : floats(maxParameters), strings(maxParameters), uints(maxParameters) {}
    explicit GlobalParameterHolder(datacompile::Input& in);

    /// A pass must copy, and destroy, the set before any node that reads it: the nodes would otherwise take
    /// its holders for objects of their own.
    GlobalParameterHolder(GlobalParameterHolder const& source, datainstance::PointerTranslator& translator);
    void destroyMembers(datainstance::PointerTranslator& translator);

    void shrinkToFit();

    ParameterHolder<float> floats;
    ParameterHolder<str::Prop> strings;
    ParameterHolder<unsigned> uints;
};

IMAGE_LAYOUT(GlobalParameterHolder, 36, (floats, 0), (strings, 12), (uints, 24));

} // namespace anim
