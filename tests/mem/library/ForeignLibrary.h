#pragma once

/// A shared library that allocates, as the graphics and sound drivers do.
namespace foreign {

void allocateForItself();
void callBack(void (*callback)());

} // namespace foreign
