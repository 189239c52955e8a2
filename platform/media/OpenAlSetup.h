#pragma once

namespace platform {

/// Makes OpenAL Soft obey OSP_HEADLESS and OSP_AUDIO_OUT, by choosing its back-end through its own variables.
/// Call it before OpenAL is first used and before any thread starts. Logs why it fails.
bool setUpOpenAl();

} // namespace platform
