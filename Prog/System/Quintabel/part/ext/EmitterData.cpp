/*
 * Builds one emitter from its source folder: the setup file gives the parameters, the curves and
 * the name of the texture. load runs in a fixed order, in which the parameters are read first,
 * with loadSpline called back for the curves, and the texture is settled last. The frames then
 * either point into the shared atlas or are cut from a texture of the emitter's own, and
 * framesFromAtlas records which, since the destructor has to treat the two differently.
 */
#include "part/ext/EmitterData.h"

#include "datacompile/AutoRegister.h"
#include "fs/FileStreamMem.h"
#include "gfx/tex/Texture.h"
#include "gsf2/ExporterItem.h"
#include "gsf2/GsfFile.h"
#include "gsf2/SystemRoot.h"
#include "mem/New.h"
#include "part/ext/Atlas.h"
#include "part/ext/SourceFile.h"
#include "part/ext/SourceText.h"
#include "spline/UniformSpline.h"

DATACOMPILE_REGISTER(part::ext::EmitterData);
DATACOMPILE_REGISTER(cstl::ExclusiveBidirectionalList<part::ext::EmitterData>::Item);
DATACOMPILE_REGISTER(part::ext::EmitterDataMap);

namespace part::ext {
namespace {

/// Far more than any texture can show, and few enough for the array to fit into memory.
constexpr int64_t largestGrid = 1 << 20;

// Returns false so that a caller can log and give up in one statement.
bool fail(char const* message) {
    OVS_LOG_ERROR(logChannel) << message;
    return false;
}

bool readSetupFile(gsf2::GSF_FILE& file, std::string const& path) {
    OVS_LOG_REPORT(logChannel) << "\treading file: " << path;
    std::optional<std::string> contents = readSourceFile(path);
    if (!contents) {
        return false;
    }
    SourceText const text(path, std::move(*contents));
    if (!text.reader()) {
        return fail("failed to create file reader");
    }
    return file.Load(text.reader(), file.LoadHeaders | file.LoadSetups) || fail("failed to read gsf file");
}

/// Null, with an error logged, when the file names none.
char const* textureNameIn(gsf2::GSF_FILE const& file) {
    gsf2::SETUP_SECTION const* const section = file.FindSetupSection("texture");
    char const* name = nullptr;
    if (!section) {
        fail("cannot find 'texture' section");
    } else if (!section->GetText("texName", &name) || !name) {
        fail("cannot find 'texName' in 'texture' section");
    }
    return name;
}

/// Gives the record frames of its own: its loaded texture, divided evenly, row by row.
bool cutIntoGrid(AnimDirectionalParams& params) {
    // Widened before multiplying: 65536 by 65536 would overflow 32 bits, but here gives 4294967296
    // and is refused as too large.
    int64_t const count = int64_t{params.sDivisions} * params.tDivisions;
    // The signs are tested one by one, because -2 by -3 would give a plausible 6.
    if (params.sDivisions < 0 || params.tDivisions < 0 || count > largestGrid) {
        OVS_LOG_ERROR(logChannel) << "impossible texture divisions: " << params.sDivisions << " by "
                                  << params.tDivisions;
        return false;
    }
    // A division of 0 means no grid, which is no failure. Leaving here also keeps the divisions
    // below from dividing by zero.
    if (count == 0) {
        return true;
    }
    auto* frame =
        mem::allocateArray<AnimDirectionalParticleFrame>(mem::defaultPool(), static_cast<size_t>(count));
    if (!frame) {
        return fail("not enough memory");
    }
    params.frames = frame;
    params.frameCount = static_cast<uint32_t>(count);

    float const width =
        static_cast<float>(params.texture->getWidth()) / static_cast<float>(params.sDivisions);
    float const height =
        static_cast<float>(params.texture->getHeight()) / static_cast<float>(params.tDivisions);
    // A texture of 256 by 128 with 4 by 2 divisions has cells of 64 by 64. Its sixth frame, in the
    // second row and second column, starts at x 64 and y 64.
    float y = 0;
    for (int32_t row = 0; row < params.tDivisions; ++row, y += height) {
        float x = 0;
        for (int32_t column = 0; column < params.sDivisions; ++column, x += width) {
            *frame++ = {x, y, width, height, 0, 0, 0, 0};
        }
    }
    return true;
}

} // namespace

EmitterData::EmitterData(datacompile::Input& in) : Item(in), params(in) {
    in.relocateString(name);
    in.record(this);
}

EmitterData::~EmitterData() {
    // These frames lie in the atlas's array, which other emitters may use too, so the pointer is
    // cleared before release can treat them as the emitter's own.
    if (framesFromAtlas) {
        params.frames = nullptr;
    }
    params.release();
    freeInPool(name);
}

bool EmitterData::load(char const* emitterName, char const* root, Atlas const& atlas,
                       bool keepTimelineSplines) {
    name = copyToPool(emitterName);
    if (!name) {
        OVS_LOG_ERROR(logChannel) << "not enough memory: creating emitterName: " << emitterName;
        return false;
    }
    // With the root "/vfx" and the name "fire", the setup is read from
    // "/vfx/fire/AnimDirectionalParams.gsf".
    std::string const folder = std::string(root) + '/' + name;
    std::string const path = folder + "/AnimDirectionalParams.gsf";
    // Declared before the file and the item, which are both given it, and so destroyed after them.
    auto const setupRoot = gsf2::SYSTEM_ROOT::Make();
    gsf2::GSF_FILE file(setupRoot.get(), path.c_str());
    if (!readSetupFile(file, path)) {
        return false;
    }

    gsf2::EXPORTER_ITEM item;
    ovs::LogOutput log(logChannel);
    if (!item.AttachSetup(setupRoot.get(), &log, &file)) {
        return fail("failed to attach setup to exporter item");
    }
    // Must come before readSetup, because loadSpline asks the item for this folder to find the
    // curve files.
    item.SetFolder(folder.c_str());
    if (!params.readSetup(item, loadSpline, keepTimelineSplines)) {
        return fail("failed to read params");
    }
    char const* const textureName = textureNameIn(file);
    return textureName && _takeTexture(textureName, atlas);
}

math::spline::UniformSpline* EmitterData::loadSpline(gsf2::EXPORTER_ITEM const& item,
                                                     char const* variableName) {
    char const* fileName = nullptr;
    if (!item.GetText(variableName, &fileName) || !fileName) {
        OVS_LOG_ERROR(logChannel) << "failed to get variable: " << variableName;
        return nullptr;
    }
    std::string const path = std::string(item.GetFolder()) + '/' + fileName;
    std::optional<std::string> const bytes = readSourceFile(path);
    if (!bytes) {
        return nullptr;
    }
    auto spline = math::spline::loadSampled(fs::openMemoryStream(bytes->data(), bytes->size()), curveSamples);
    if (!spline) {
        OVS_LOG_ERROR(logChannel) << "failed to load spline from file: " << path;
    }
    // The caller takes over the spline. After a failed load this is null.
    return spline.release();
}

bool EmitterData::_takeTexture(char const* textureName, Atlas const& atlas) {
    // An atlas that failed to load has no pictures, so the emitter then takes the road below.
    if (auto const frames = atlas.find(textureName); !frames.empty()) {
        params.texture = atlas.texture;
        params.frames = frames.data();
        params.frameCount = static_cast<uint32_t>(frames.size());
        framesFromAtlas = true;
        return true;
    }
    OVS_LOG_WARNING(logChannel) << "cannot find atlas information for texture: " << textureName
                                << ", don't use atlas";
    // The texture has to be there before the grid is cut, because the size of a cell comes from
    // its width and height.
    params.texture = loadTexture(textureName);
    return !params.texture.isNull() && cutIntoGrid(params);
}

EmitterDataMap::EmitterDataMap(datacompile::Input& in) : ExclusiveBidirectionalList(in) {
    in.record(this);
}

} // namespace part::ext
