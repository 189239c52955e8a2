#pragma once

#include "crt/ext/InitTerm.h"

namespace gm {

/// Appends the game's start-up steps. Their order is that of the dependencies: a step may use all before it.
void addStartupSteps(crt::ext::InitTermController& steps);

} // namespace gm
