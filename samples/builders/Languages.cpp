/*
 * Converts each file below the "language" folder into a binary table at the same relative path in
 * the data folder. `buildLanguages` finds the files, and `buildTable` reads, splits and writes one
 * of them.
 */
#include "samples/builders/Builder.h"
#include "tools/builder/Output.h"
#include "tools/builder/language/LanguageTable.h"

#include <sstream>

namespace samples {
namespace {

constexpr std::string_view keySeparator = " = ";

/// Turns "language/<Name>/<table>.txt", whose lines are "key = text", into the ".tbl" file of the same name.
void buildTable(Folders const& folders, std::filesystem::path name) {
    // The table is named after the folder that holds the file, not after the file.
    builder::LanguageTable table(name.parent_path().filename().string());
    std::istringstream lines(folders.read(name));
    for (std::string line; std::getline(lines, line);) {
        // A line of blanks alone is not empty and ends the build below.
        if (line.empty() || line.starts_with('#')) {
            continue;
        }
        // Only the first separator counts: "a = b = c" gives the key "a" and the text "b = c". The
        // blanks belong to it, so "a=b" is refused.
        size_t const keyEnd = line.find(keySeparator);
        if (keyEnd == line.npos) {
            builder::fail(name.string() + ": no \"key = text\" in: " + line);
        }
        table.add(line.substr(0, keyEnd), line.substr(keyEnd + keySeparator.size()));
    }
    // Changes this function's own copy of the path, after the last use of the old extension.
    folders.write(name.replace_extension(".tbl"), table.build());
}

void buildLanguages(Folders const& folders) {
    for (auto const& file : std::filesystem::recursive_directory_iterator(folders.sources / "language")) {
        if (file.is_regular_file()) {
            buildTable(folders, file.path().lexically_relative(folders.sources));
        }
    }
}

Builder const languages(buildLanguages);

} // namespace
} // namespace samples
