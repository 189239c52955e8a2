#pragma once

#include "ovs/Log.h"

#include <cstddef>

namespace ovs {

/// Where a reader or writer reports its problems, without knowing who listens. Nothing here allocates.
///
///     output.print(MSG_ERROR, "cannot open ", name);
///     output.begin(MSG_ERROR) << "bad id " << OUTPUT::Hex << id << OUTPUT::Send;
///
/// An output holds one open message, so `begin` is for one thread at a time.
class OUTPUT {
public:
    enum Control {
        Send, ///< delivers and closes the message
        Hex,  ///< shows the next integer as 0x0000ABCD
    };

    /// A line under construction. A piece that doesn't fit is dropped whole; a closed message ignores
    /// everything.
    class MESSAGE {
    public:
        static constexpr size_t capacity = 4096;

        /// A null text inserts "NULL".
        MESSAGE& operator<<(char const* text);
        MESSAGE& operator<<(bool value);
        MESSAGE& operator<<(int value) { return *this << static_cast<long>(value); }
        MESSAGE& operator<<(unsigned value) { return *this << static_cast<unsigned long>(value); }
        MESSAGE& operator<<(long value);
        MESSAGE& operator<<(unsigned long value);
        /// Floating-point numbers get three decimals.
        MESSAGE& operator<<(double value);
        MESSAGE& operator<<(long double value);
        MESSAGE& operator<<(void const* address);
        MESSAGE& operator<<(Control control);

    private:
        friend class OUTPUT;

        [[gnu::format(printf, 2, 3)]] MESSAGE& _insertNumber(char const* format, ...);

        OUTPUT* _owner = nullptr;
        bool _hexadecimal = false;
        int _level = MSG_NONE;
        size_t _used = 0;
        char _text[capacity] = {};
    };

    OUTPUT() = default;
    OUTPUT(OUTPUT const&) = delete;
    OUTPUT& operator=(OUTPUT const&) = delete;
    virtual ~OUTPUT() = default;

    /// Receives one finished line with its log level.
    virtual void output(int level, char const* text) = 0;

    MESSAGE& begin(int level);

    /// Joins the pieces as `concatStrings` and its sisters do, and outputs the line.
    void print(int level, char const* first, char const* second = nullptr, char const* third = nullptr,
               char const* fourth = nullptr, char const* fifth = nullptr, char const* sixth = nullptr,
               char const* seventh = nullptr);
    void print(int level, char const* before, int number, char const* after = nullptr,
               char const* last = nullptr);
    void print(int level, char const* before, int first, char const* between, int second,
               char const* after = nullptr);
    void print(int level, char const* before, double number, char const* after = nullptr,
               char const* last = nullptr);

private:
    MESSAGE _message;
};

/// Forwards to the log under a fixed channel; Info and Debug lines are dropped.
class LogOutput final : public OUTPUT {
public:
    explicit LogOutput(char const* module) : _module(module) {}
    void output(int level, char const* text) override;

private:
    char const* _module;
};

/// Prints to standard output.
class ConsoleOutput final : public OUTPUT {
public:
    void output(int level, char const* text) override;
};

/// Swallows everything.
class ExceptorOutput final : public OUTPUT {
public:
    void output(int, char const*) override {}
};

} // namespace ovs
