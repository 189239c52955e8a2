#include "samples/builders/Builder.h"

#include "ovs/ext/HandyDebugTracer.h"

#include <fstream>
#include <iostream>
#include <sstream>

namespace samples {

std::optional<std::string> SampleFolders::read(std::filesystem::path const& name) const {
    std::ifstream file(sources / name, std::ios::binary);
    if (!file) {
        std::cerr << "cannot read " << sources / name << '\n';
        return std::nullopt;
    }
    std::ostringstream text;
    text << file.rdbuf();
    return text.str();
}

bool SampleFolders::write(std::filesystem::path const& name, std::span<std::byte const> contents) const {
    std::filesystem::path const path = data / name;
    std::error_code reportedByTheWrite;
    std::filesystem::create_directories(path.parent_path(), reportedByTheWrite);

    std::ofstream file(path, std::ios::binary);
    file.write(reinterpret_cast<char const*>(contents.data()), std::ssize(contents));
    file.close();
    if (!file) {
        std::cerr << "cannot write " << path << '\n';
    }
    return file.good();
}

Builder::Builder(char const* name, bool (*build)(SampleFolders const&))
    : _name(name), _build(build), _next(std::exchange(_first, this)) {}

bool Builder::runAll(SampleFolders const& folders) {
    for (Builder const* builder = _first; builder; builder = builder->_next) {
        if (!builder->_build(folders)) {
            std::cerr << "the sample " << builder->_name << " could not be built\n";
            return false;
        }
    }
    return true;
}

} // namespace samples

int main(int argc, char** argv) {
    if (argc != 3) {
        std::cerr << "usage: build_samples <folder of descriptions> <data folder>\n";
        return 2;
    }
    crt::ComponentUse<ovs::ext::HandyDebugTracer> const debugOutput;
    ovs::Log::setLevel(ovs::MSG_WARNING);
    return samples::Builder::runAll({argv[1], argv[2]}) ? 0 : 1;
}
