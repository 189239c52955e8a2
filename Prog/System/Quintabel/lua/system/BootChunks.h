#pragma once

namespace lua::system {

class Instance;

/// Gives a new state what must exist before any binding is registered: the host's functions, the messenger
/// class and the scripts' class system. False when a chunk has failed.
bool runBootChunks(Instance const& instance);

} // namespace lua::system
