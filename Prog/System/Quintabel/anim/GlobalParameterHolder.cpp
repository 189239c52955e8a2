#include "anim/GlobalParameterHolder.h"

#include "datacompile/AutoRegister.h"
#include "datainstance/PointerTranslator.h"

DATACOMPILE_REGISTER(anim::GlobalParameterHolder);

namespace anim {

GlobalParameterHolder::GlobalParameterHolder(datacompile::Input& in) : floats(in), strings(in), uints(in) {
    in.record(this);
}

// `floats` lies at the set's own address, so the pass knows it already. No node refers to `strings`.
GlobalParameterHolder::GlobalParameterHolder(GlobalParameterHolder const& source,
                                             datainstance::PointerTranslator& translator)
    : floats(source.floats, translator),
      strings(source.strings, translator),
      uints(source.uints, translator) {
    translator.addEntry(&source.uints, &uints);
}

void GlobalParameterHolder::destroyMembers(datainstance::PointerTranslator& translator) {
    translator.markDestroyed(&uints);
}

void GlobalParameterHolder::shrinkToFit() {
    floats.shrinkToFit();
    strings.shrinkToFit();
    uints.shrinkToFit();
}

} // namespace anim
