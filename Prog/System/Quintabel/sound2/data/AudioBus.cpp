/*
 * Registers the bus types with datacompile, along with the template instances that `CurvesBlock`
 * is built from.
 */
#include "sound2/data/AudioBus.h"

#include "datacompile/AutoRegister.h"

DATACOMPILE_REGISTER(sound2::AudioBus);
DATACOMPILE_REGISTER(sound2::AudioBus::DefaultSettings);
DATACOMPILE_REGISTER(sound2::AudioBus::CurvesBlock);
DATACOMPILE_REGISTER(sound2::MultiRange<uint16_t, uint8_t, 12>);
DATACOMPILE_REGISTER(cstl::ArrayCompile<uint8_t, 12>);
