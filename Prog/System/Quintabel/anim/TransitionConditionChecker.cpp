/*
 * Registers the abstract condition checker and records each instance that is built from an image.
 */
#include "anim/TransitionConditionChecker.h"

#include "datacompile/AutoRegister.h"

DATACOMPILE_REGISTER(anim::TransitionConditionChecker);

namespace anim {

TransitionConditionChecker::TransitionConditionChecker(datacompile::Input& in) {
    in.record(this);
}

} // namespace anim
