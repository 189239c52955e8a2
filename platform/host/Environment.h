#pragma once

#include "platform/graphics/Geometry.h"

#include <optional>
#include <string>

/// What the OSP_... variables ask for (docs/platform.md). Every call reads them anew.
namespace platform::environment {

/// OSP_APP_ROOT, or ../share/<program> from the executable. Absolute, and ends with a slash.
std::string appRoot();
/// OSP_SCREEN, or else the program's own screen.
Tizen::Graphics::Dimension screenSize();
bool isHeadless();
bool isUnpaced();
/// Empty when not asked for.
std::string audioOutPath();
std::string eventsPath();

/// Logs what is wrong with the variables.
bool validate();

/// Makes the program's own screen an upright one, and has its controls laid out as if that screen were
/// `layoutWidth` wide; they are scaled to the real one. The layout's height is at least 5/3 of its width, and
/// any other screen is refused. An app calls this before `UiApp::Execute`.
void usePortraitScreen(int layoutWidth);
/// Screen pixels for each unit that controls are laid out in.
double layoutScale();

} // namespace platform::environment
