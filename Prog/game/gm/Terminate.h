#pragma once

/// How scripts end themselves. Both calls only ask, and return. UI thread only.
namespace terminate {

/// Waits until the HTTP requests are done, and has the next update replace the Lua state by a fresh one.
void restartScripts();

/// Has the platform end the application.
void terminate();

} // namespace terminate
