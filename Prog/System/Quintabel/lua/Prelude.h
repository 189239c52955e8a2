#pragma once

// The Lua code that the engine adds once its core classes are registered. An error is logged and ends only
// its own chunk.

/// Sets the globals `platform` and `configuration`.
void setLuaPlatformGlobals();

/// Defines `Flag`, `Rect`, the tickers, the thread and script-environment functions, and `main`. Needs the
/// Lua class `gmp.HDL_TIMER`.
void runLuaPrelude();
