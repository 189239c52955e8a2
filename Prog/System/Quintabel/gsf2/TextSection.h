#pragma once

#include "gsf2/GsfSection.h"

namespace gsf2 {

/// Free text: the lines as the preprocessor hands them on, each followed by a line feed.
class TEXT_SECTION final : public GSF_SECTION {
public:
    static constexpr Type type = Text;

    Type GetType() const override { return type; }
    char const* GetText() const { return _text.c_str(); }

private:
    bool _readLine(_GSF_TEXT_READER& reader) override;
    bool _writeLines(fs::FILE_TEXT_WRITER& writer) const override;

    std::string _text;
};

} // namespace gsf2
