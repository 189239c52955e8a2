/*
 * Runs the registered builders one after another on the three folders from the command line.
 * Builders are static objects that link themselves into a list before `main` starts, which then
 * walks it through `runAll`.
 */
#include "samples/builders/Builder.h"

#include "ovs/ext/HandyDebugTracer.h"
#include "tools/builder/Output.h"

#include <fstream>
#include <sstream>

namespace samples {

std::string Folders::read(std::filesystem::path const& name) const {
    std::ifstream file(sources / name, std::ios::binary);
    if (!file) {
        builder::fail("cannot read " + (sources / name).string());
    }
    std::ostringstream text;
    text << file.rdbuf();
    return text.str();
}

void Folders::write(std::filesystem::path const& name, std::span<std::byte const> contents) const {
    // `relative_path` strips a leading slash. Joining an absolute path would otherwise discard
    // `data` and write outside it.
    builder::writeFile(data / name.relative_path(), contents);
}

// Puts itself at the head of the list. `_first` is a constant-initialised null, so it is ready
// before the constructor of a static builder in any source file runs. The list keeps the address,
// so a builder must not be moved or destroyed before `runAll`.
Builder::Builder(void (*build)(Folders const&)) : _build(build), _next(std::exchange(_first, this)) {}

void Builder::runAll(Folders const& folders) {
    for (Builder const* each = _first; each; each = each->_next) {
        each->_build(folders);
    }
}

} // namespace samples

int main(int argc, char** argv) {
    if (argc != 4) {
        builder::fail(
            "usage: build_samples <folder of descriptions> <folder of rendered pictures> <data folder>");
    }
    crt::ComponentUse<ovs::ext::HandyDebugTracer> const debugOutput;
    ovs::Log::setLevel(ovs::MSG_WARNING);
    samples::Builder::runAll({argv[1], argv[2], argv[3]});
}
