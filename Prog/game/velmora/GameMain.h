#pragma once

namespace gm {

/// Hands the game's callbacks to the shell and runs it. The result is the process's exit status.
///
/// Options: "-lua.startup=<script>", "-lua.testmenu=<name>", and "-width <pixels>" with "-height <pixels>".
int gameMain();

} // namespace gm
