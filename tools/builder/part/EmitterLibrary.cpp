/*
 * Writes an atlas and its emitters either as one compiled image or as a tree of source files. The
 * compiled way stores the atlas first, and each emitter then looks its picture up there and links
 * to the stored frames. The source way writes a folder for each emitter and a list of their names.
 * Both build curves with `buildSplineFile`, and the compiled way samples the result at once.
 */
#include "tools/builder/part/EmitterLibrary.h"

#include "fs/FileStreamMem.h"
#include "gfx/tex/TextureFiles.h"
#include "part/ext/Data.h"
#include "part/ext/Manager.h"
#include "spline/UniformSpline.h"
#include "tools/builder/DataFile.h"
#include "tools/builder/Image.h"
#include "tools/builder/gfx/TextureBuilder.h"
#include "tools/builder/spline/SplineFile.h"

namespace builder {
namespace {

using part::AnimDirectionalParams;
using part::ext::Manager;

void writeText(std::string const& path, std::string const& text) {
    writeFile(path, std::as_bytes(std::span(text)));
}

/// Goes through the spline file, so that the samples are exactly those that the source road takes.
math::spline::UniformSpline& addCurve(Image& image, EmitterDescription::Curve const& keys) {
    Bytes const file = buildSplineFile(keys);
    auto const sampled = math::spline::loadSampled(fs::openMemoryStream(file.data(), file.size()),
                                                   part::ext::EmitterData::curveSamples);
    if (!sampled) {
        fail("a curve of an emitter cannot be sampled");
    }
    auto& curve = image.add<math::spline::UniformSpline>();
    curve.count = sampled->count;
    image.setArray(curve.values, std::span(sampled->values, sampled->count));
    return curve;
}

// Merges the life curves that `params` already links to, so it must run after those links are
// made.
void addVectorSpline(Image& image, AnimDirectionalParams& params) {
    auto const merged = part::AnimDirectionalVectorSpline::merge(params.lifeCurves());
    auto& stored = image.add<part::AnimDirectionalVectorSpline>();
    stored.count = merged->count;
    // The array holds one entry more than `count` says.
    image.setArray(stored.entries, std::span(merged->entries, merged->count + 1));
    image.link(params.vectorSpline, stored);
}

// Stores all names and all frames as two flat arrays, then walks both again to give each picture
// its part. Both loops must go through the pictures in the same order.
void fillAtlas(Image& image, part::ext::Atlas& atlas, AtlasBuilder const& source) {
    std::string names;
    std::vector<part::AnimDirectionalParticleFrame> frames;
    for (AtlasBuilder::Picture const& picture : source.pictures()) {
        // The zero ends each name within the joined text.
        names += picture.name + '\0';
        frames.insert(frames.end(), picture.frames.begin(), picture.frames.end());
    }
    image.linkFile(atlas.texture, gfx::tex::texturePath(Manager::atlasName));
    image.setArray(atlas.names, names);
    image.setArray(atlas.frames, frames);

    // Links must lead to the stored arrays and not to the local ones, so the walk starts from the
    // data in the image.
    char const* name = atlas.names.data();
    part::AnimDirectionalParticleFrame const* frame = atlas.frames.data();
    part::ext::Atlas::TexInfo* info = image.makeArray(atlas.texInfos, source.pictures().size()).data();
    for (AtlasBuilder::Picture const& picture : source.pictures()) {
        image.link(info->name, name);
        image.link(info->frames, frame);
        info->frameCount = static_cast<uint32_t>(picture.frames.size());
        // Steps over the name and its zero: after "dot" the next name begins 4 characters on.
        name += picture.name.size() + 1;
        frame += picture.frames.size();
        ++info;
    }
}

void addEmitter(Image& image, part::ext::Data& data, EmitterDescription const& description) {
    // Searches the atlas inside the image, so `fillAtlas` must have run. The frames found can then
    // be linked to directly.
    auto const frames = data.atlas.find(description.picture.c_str());
    if (frames.empty()) {
        fail("the atlas has no picture " + description.picture);
    }
    auto& emitter = image.add<part::ext::EmitterData>();
    image.setText(emitter.name, description.name);
    fillParams(image, emitter.params, description);
    // `fillParams` leaves the texture and the frames to its caller, so they are set here.
    image.linkFile(emitter.params.texture, gfx::tex::texturePath(Manager::atlasName));
    image.link(emitter.params.frames, frames.data());
    emitter.params.frameCount = static_cast<uint32_t>(frames.size());
    emitter.framesFromAtlas = true;
    image.append(data.emitters, emitter);
}

} // namespace

void EmitterLibrary::writeCompiled(std::string const& dataFolder) const {
    TextureBuilder(Manager::atlasName, atlas.texels()).writeTo(dataFolder);
    // No separator is added here, so the folder is given without a closing slash.
    writeFile(dataFolder + Manager::compiledFile, compiledFile());
}

void EmitterLibrary::writeSource(std::string const& dataFolder, std::string const& root) const {
    TextureBuilder(Manager::atlasName, atlas.texels()).writeTo(dataFolder);
    // The atlas text goes below the default root, even when the emitters are written below another
    // one.
    writeText(dataFolder + Manager::defaultRoot + '/' + Manager::atlasName + ".info", atlas.description());
    std::string list;
    for (EmitterDescription const& emitter : emitters) {
        // `root` is joined on directly and has to bring its own leading slash.
        writeEmitterSource(dataFolder + root, emitter);
        list += emitter.name + '\n';
    }
    writeText(dataFolder + root + "/emitters.info", list);
}

Bytes EmitterLibrary::compiledFile() const {
    Image image;
    auto& data = image.add<part::ext::Data>();
    image.setText(data.rootPath, Manager::defaultRoot);
    data.keepTimelineSplines = true;
    // Comes before the emitters, which look their pictures up in it.
    fillAtlas(image, data.atlas, atlas);
    for (EmitterDescription const& emitter : emitters) {
        addEmitter(image, data, emitter);
    }
    return dataFile(Manager::compiledFile, image);
}

void writeEmitterSource(std::string const& rootFolder, EmitterDescription const& emitter) {
    std::string const folder = rootFolder + '/' + emitter.name + '/';
    writeText(folder + "AnimDirectionalParams.gsf", emitter.setupText());
    for (size_t i = 0; i < AnimDirectionalParams::curves.size(); ++i) {
        // `curves()` follows the order of the key table, so one index picks both the name and the
        // keys.
        writeFile(folder + AnimDirectionalParams::curves[i].key + ".spl",
                  buildSplineFile(*emitter.curves()[i]));
    }
}

void fillParams(Image& image, AnimDirectionalParams& params, EmitterDescription const& emitter) {
    // Copies just the settings that both types inherit. A field that each type declares for itself
    // needs a line of its own below, and one in `setupText` for the source form.
    static_cast<part::AnimDirectionalSettings&>(params) = emitter;
    for (size_t i = 0; i < AnimDirectionalParams::curves.size(); ++i) {
        image.link(params.*AnimDirectionalParams::curves[i].field, addCurve(image, *emitter.curves()[i]));
    }
    // Needs the curves that the loop has just linked.
    addVectorSpline(image, params);
    params.splinePeriod = emitter.splinePeriod;
    params.isAdditive = emitter.isAdditive;
    params.isZIgnored = emitter.isZIgnored;
    params.zOffset = emitter.zOffset;
    params.playType = emitter.playType;
    params.playFrom = emitter.playFrom;
    params.playTo = emitter.playTo;
}

} // namespace builder
