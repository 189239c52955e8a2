#pragma once

namespace inp {

/// An action that the command "KeySeq <name>" runs; see `HandleKeySeqCollection`. UI thread only.
class HandleKeySeq {
public:
    /// Registers itself under the name, unless that is null.
    explicit HandleKeySeq(char const* name = nullptr);
    HandleKeySeq(HandleKeySeq const&) = delete;
    HandleKeySeq& operator=(HandleKeySeq const&) = delete;
    /// Gives up all its names.
    virtual ~HandleKeySeq();

    /// One more name. False without the registry, and when that refuses it.
    bool registerAs(char const* name);

    /// Gets the name as it was registered.
    virtual void handle(char const* /*name*/) {}
};

} // namespace inp
