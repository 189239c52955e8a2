#pragma once

#include "gsf2/Directive.h"

#include <span>
#include <vector>

namespace gsf2 {

/// Directives about files rather than values. The game acts only on Include; the rest are kept for tools.
class HEADER_SECTION final : public GSF_SECTION {
public:
    static constexpr Type type = Header;

    /// `root` receives the data folders.
    explicit HEADER_SECTION(SYSTEM_ROOT& root) : _root(root) {}

    Type GetType() const override { return type; }

    std::span<Directive const> GetItems() const { return _directives; }
    /// Null outside the list.
    Directive const* GetItem(int index) const;

private:
    bool _readLine(_GSF_TEXT_READER& reader) override;
    bool _writeLines(fs::FILE_TEXT_WRITER& writer) const override;

    SYSTEM_ROOT& _root;
    std::vector<Directive> _directives;
};

} // namespace gsf2
