#pragma once

/// Checks a condition that only a programming error can break; never use it on outside input.
/// The application object decides what a failure does: the game reports it and goes on, and a program
/// without an application object aborts.
#define OVS_ASSERT_MSG(condition, message)                                                                   \
    (__builtin_expect(static_cast<bool>(condition), true)                                                    \
         ? (void)0                                                                                           \
         : ::ovs::assertionFailed(__FILE__, __LINE__, #condition, message))

#define OVS_ASSERT(condition) OVS_ASSERT_MSG(condition, nullptr)

namespace ovs {

/// Stops the program through the application object's fatal-error print and exit.
[[noreturn]] void fatalError(char const* text, int status = 1);

[[gnu::cold]] void assertionFailed(char const* file, int line, char const* condition, char const* message);

} // namespace ovs
