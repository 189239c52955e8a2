#pragma once

#include "ovs/Output.h"

#include <string>

/// Collects a reader's messages, one a line, each behind its level.
struct MessageSink final : ovs::OUTPUT {
    void output(int level, char const* message) override {
        text += (text.empty() ? "" : "\n") + std::to_string(level) + " " + message;
    }

    std::string text;
};
