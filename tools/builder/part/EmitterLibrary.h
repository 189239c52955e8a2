#pragma once

#include "tools/builder/part/AtlasBuilder.h"
#include "tools/builder/part/EmitterDescription.h"

namespace builder {

class Image;

/// The emitters of a game and their atlas, which can be written in either form that the game reads.
///
///     builder::EmitterLibrary library;
///     library.atlas.addFrame("dot", 32, [](float x, float y) { return gfx::Color{1, 1, 1, 1 - x * x - y *
///     y}; }); library.emitters.emplace_back("smoke", "dot").speed = 2; library.writeCompiled(dataFolder);
struct EmitterLibrary {
    /// Both also write the atlas's texture. For the compiled file every emitter's picture must be in the
    /// atlas.
    void writeCompiled(std::string const& dataFolder) const;
    void writeSource(std::string const& dataFolder, std::string const& root = "/vfx") const;

    /// The contents of the compiled file.
    Bytes compiledFile() const;

    AtlasBuilder atlas{128, 128};
    std::vector<EmitterDescription> emitters;
};

/// Writes the folder of one emitter below a root folder.
void writeEmitterSource(std::string const& rootFolder, EmitterDescription const& emitter);

/// Fills a parameter record that lies in the image, but for its texture and frames.
void fillParams(Image& image, part::AnimDirectionalParams& params, EmitterDescription const& emitter);

} // namespace builder
