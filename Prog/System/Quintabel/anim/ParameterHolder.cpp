/*
 * Keeps named values in an array whose first count slots are filled, and finds them by comparing
 * names one after another. add takes the next free slot and doesn't grow the array. The instancing
 * constructor copies only the filled slots, so add refuses on such a copy.
 */
#include "anim/ParameterHolder.h"

#include "datacompile/AutoRegister.h"
#include "datainstance/PointerTranslator.h"

namespace anim {

template <class T>
ParameterHolder<T>::Param::Param(datacompile::Input& in) : name(in), value(in) {
    in.record(this);
}

template <class T>
ParameterHolder<T>::ParameterHolder(datacompile::Input& in) : params(in) {
    in.record(this);
}

template <class T>
ParameterHolder<T>::ParameterHolder(ParameterHolder const& source,
                                    datainstance::PointerTranslator& translator) {
    if (!params.assign({source.params.data(), source.count})) {
        translator.fail();
    }
    // Taken from the array and not from the source, so that it matches what is there even when
    // assign fails.
    count = params.size();
}

template <class T>
uint32_t ParameterHolder<T>::indexOf(char const* name) const {
    // By text, because interning a name that nobody holds would allocate.
    for (uint32_t index = 0; name && index < count; ++index) {
        if (!params[index].name.isNull() && params[index].name.view() == name) {
            return index;
        }
    }
    return notFound;
}

template <class T>
bool ParameterHolder<T>::add(char const* name, T const& value) {
    if (count == params.size() || indexOf(name) != notFound) {
        return false;
    }
    Param& param = params[count++];
    param.name = name;
    param.value = value;
    return true;
}

template <class T>
void ParameterHolder<T>::shrinkToFit() {
    params.assign({params.data(), count});
}

// The header declares these extern and lacks the bodies above, so a T that isn't listed here would
// not link.
template struct ParameterHolder<float>;
template struct ParameterHolder<unsigned>;
template struct ParameterHolder<str::Prop>;

} // namespace anim

DATACOMPILE_REGISTER(anim::ParameterHolder<float>);
DATACOMPILE_REGISTER(anim::ParameterHolder<float>::Param);
DATACOMPILE_REGISTER(anim::ParameterHolder<unsigned>);
DATACOMPILE_REGISTER(anim::ParameterHolder<unsigned>::Param);
DATACOMPILE_REGISTER(anim::ParameterHolder<str::Prop>);
DATACOMPILE_REGISTER(anim::ParameterHolder<str::Prop>::Param);
