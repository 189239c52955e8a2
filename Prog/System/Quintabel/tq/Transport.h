#pragma once

#include "tq/Pipe.h"

// The runtime calls `start` and `stop` (see trace/), which follow the command line:
//
//     -tq.mode=nop|bif|bi|ai|aa    how records are delivered; "aa" by default
//     -tq.pipe=nf|sf|ts            a time-stamped file (the default), a file of fixed name, or a TCP client
//
// Any argument that begins with "-tq." or "-memmonitor" switches the profiler on. All of this runs before the
// static constructors and the default pool, and after their end, so it uses neither.
namespace tq::transport {

enum class ModeId { Nop, Bif, Bi, Ai, Aa };

/// Records into `pipe` until `endStream`. There is one stream at a time, and `mode` is not Nop.
void beginStream(ModeId mode, Pipe& pipe);

/// Other threads may go on recording meanwhile: each of their records is in the stream whole, or not at all.
void endStream();

} // namespace tq::transport
