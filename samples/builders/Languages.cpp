#include "samples/builders/Builder.h"
#include "tools/builder/language/LanguageTable.h"

#include <iostream>
#include <sstream>

namespace samples {
namespace {

constexpr std::string_view keySeparator = " = ";

/// Turns "language/<Name>/<table>.txt", whose lines are "key = text", into the ".tbl" file of the same name.
bool buildTable(SampleFolders const& folders, std::filesystem::path name) {
    std::optional<std::string> const source = folders.read(name);
    if (!source) {
        return false;
    }
    builder::LanguageTable table(name.parent_path().filename().string());
    std::istringstream lines(*source);
    for (std::string line; std::getline(lines, line);) {
        if (line.empty() || line.starts_with('#')) {
            continue;
        }
        size_t const keyEnd = line.find(keySeparator);
        if (keyEnd == line.npos) {
            std::cerr << name << ": no \"key = text\" in: " << line << '\n';
            return false;
        }
        table.add(line.substr(0, keyEnd), line.substr(keyEnd + keySeparator.size()));
    }
    return folders.write(name.replace_extension(".tbl"), table.build());
}

bool buildLanguages(SampleFolders const& folders) {
    for (auto const& file : std::filesystem::recursive_directory_iterator(folders.sources / "language")) {
        if (file.is_regular_file() && !buildTable(folders, file.path().lexically_relative(folders.sources))) {
            return false;
        }
    }
    return true;
}

Builder const languages("languages", buildLanguages);

} // namespace
} // namespace samples
