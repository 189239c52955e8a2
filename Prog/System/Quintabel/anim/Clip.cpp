#include "anim/Clip.h"

#include "anim/ClipUniform.h"
#include "datacompile/AutoRegister.h"

DATACOMPILE_REGISTER(anim::Clip);

namespace anim {

Clip::Clip(datacompile::Input& in) : EventOwner(in) {
    in.record(this);
}

bool Clip::_Validator() const {
    // The samplers take the kind's word for the class.
    return kind != Kind::Linear && (kind != Kind::Uniform || dynamic_cast<ClipUniform const*>(this));
}

} // namespace anim
