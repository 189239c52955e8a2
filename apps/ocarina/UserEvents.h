#pragma once

/// How a screen tells the one that opened it that its work is done. The event is posted, so the receiver may
/// destroy the sender.
namespace ocarina::UserEvent {

inline constexpr int HelpClosed = 731;
inline constexpr int ColorConfirmed = 733;
inline constexpr int ColorCancelled = 734;
inline constexpr int SetupClosed = 771;
inline constexpr int SplashFinished = 1001;

} // namespace ocarina::UserEvent
