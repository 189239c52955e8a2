#include "anim/Accessor.h"

#include "datacompile/AutoRegister.h"
#include "datainstance/Instancing.h"

namespace anim {

template <class T>
Accessor<T>::_Pair::_Pair(datacompile::Input& in) {
    in.relocate(holder);
    in.record(this);
}

template <class T>
Accessor<T>::Accessor(datacompile::Input& in) : parameter(in) {
    in.record(this);
}

template <class T>
Accessor<T>::Accessor(Accessor const& source, datainstance::PointerTranslator& translator)
    : parameter(datainstance::cloneRef(source.parameter.holder, translator), source.parameter.index),
      value(source.value),
      useParam(source.useParam) {}

template <class T>
void Accessor<T>::destroyMembers(datainstance::PointerTranslator& translator) {
    // Frees only a holder that was copied on its own: those of a parameter set have gone with the set.
    datainstance::destroyRef(parameter.holder, translator);
}

template struct Accessor<float>;
template struct Accessor<unsigned>;

} // namespace anim

DATACOMPILE_REGISTER(anim::Accessor<float>);
DATACOMPILE_REGISTER(anim::Accessor<float>::_Pair);
DATACOMPILE_REGISTER(anim::Accessor<unsigned>);
DATACOMPILE_REGISTER(anim::Accessor<unsigned>::_Pair);
