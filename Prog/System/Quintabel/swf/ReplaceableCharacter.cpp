/*
 * Swaps the textures of the shapes that a movie places, by putting a twin of each shape in its
 * place. The first replacement creates the shared Replacement, then the twins, and only then
 * repoints the movie's placements. The twins read their texture through that Replacement whenever
 * they are drawn, so later calls find the pairs already there and need only exchange the texture.
 * _Destructor gives twins and Replacement back to the pool.
 */
#include "swf/ReplaceableCharacter.h"

#include "datacompile/AutoRegister.h"
#include "datamng/LoadFile.h"
#include "gfx/tex/Texture.h"
#include "ovs/Log.h"
#include "swf/LogChannel.h"
#include "swf/Movie.h"
#include "swf/PlayerLock.h"
#include "swf/Shape.h"

DATACOMPILE_REGISTER(swf::ReplaceableCharacter);
DATACOMPILE_REGISTER(swf::ReplaceableCharacter::Pair);
DATACOMPILE_REGISTER(cstl::BidirectionalListStoreItem<swf::ReplaceableCharacter::Pair>);

namespace swf {

struct ReplaceableCharacter::Replacement {
    cstl::WeakPtr<gfx::tex::Texture> texture;
    /// Keeps the texture loaded when it comes from a file.
    datamng::ExtPtr<gfx::tex::Texture> file;
};

/// A shape's triangles with the replacement's texture. So a further replacement has only that to exchange.
class ReplaceableCharacter::ReplacedShape final : public Shape {
public:
    // The twin shares the source's triangles and state offset, so a texture override set on an
    // instance still applies to it.
    ReplacedShape(Shape const& source, Replacement const& replacement)
        : Shape(&source), _replacement(replacement) {}

private:
    gfx::tex::Texture* _textureOf(SimpleShape const&) const override { return _replacement.texture.get(); }

    Replacement const& _replacement;
};

ReplaceableCharacter::Pair::Pair(datacompile::Input& in) {
    in.relocate(placed);
    in.relocate(replacement);
    in.record(this);
}

ReplaceableCharacter::ReplaceableCharacter(datacompile::Input& in)
    : Charaster(in), _pairs(in), _replacement(nullptr) {
    IMAGE_LAYOUT(ReplaceableCharacter, 32, (target, 8), (_pairs, 12), (_replacement, 28));
    in.relocate(target);
    in.require(_pairs.empty(), "a replaceable character is stored with replacements");
    in.record(this);
}

void ReplaceableCharacter::_Destructor() {
    // Without a replacement, any pairs are those of a refused file.
    if (_replacement) {
        for (Pair const& pair : _pairs) {
            mem::destroy(mem::defaultPool(), pair.replacement);
        }
        _pairs.clear();
        mem::destroy(mem::defaultPool(), std::exchange(_replacement, nullptr));
    }
}

bool ReplaceableCharacter::replaceTexture(char const* fileName) {
    auto const file = datamng::loadFile<gfx::tex::Texture>(fileName);
    if (file.isNull()) {
        OVS_LOG_ERROR(playerLogChannel) << "Failed load texture from file " << fileName;
        return false;
    }
    // The other overload creates _replacement, so the file reference can be stored only after it
    // has succeeded.
    if (!replaceTexture(file.get())) {
        return false;
    }
    _replacement->file = file;
    return true;
}

bool ReplaceableCharacter::replaceTexture(gfx::tex::Texture* texture) {
    PlayerLock const lock;
    if (!_replaceShapes()) {
        return false;
    }
    _replacement->texture = texture;
    // Drops the file behind an earlier replacement, unless the same texture is being set again.
    if (texture != _replacement->file.get()) {
        _replacement->file.reset();
    }
    return true;
}

bool ReplaceableCharacter::_replaceShapes() {
    Movie const* const movie = target->asMovie();
    if (!movie) {
        OVS_LOG_ERROR(characterLogChannel) << "Replaceable character " << name << " isn't a movie";
        return false;
    }
    if (!_replacement) {
        _replacement = mem::create<Replacement>(mem::defaultPool());
    }

    // No placement changes before all the shapes exist.
    bool hasMemory = _replacement != nullptr;
    // A missing Replacement starts hasMemory off as false, which keeps _addPairFor from
    // dereferencing null.
    movie->forEachPlacement([&](RenderChar const& placement) {
        if (Shape* const shape = placement.character->asShape()) {
            hasMemory = hasMemory && _addPairFor(*shape);
        }
    });
    // New pairs made before memory ran out stay in the list. No placement shows them yet, and a
    // later attempt uses them again.
    if (!hasMemory) {
        return false;
    }
    if (_pairs.empty()) {
        OVS_LOG_ERROR(characterLogChannel)
            << "Cannot replace texture, cause character " << name << " has no shape childrens";
        return false;
    }

    // A placement of something other than a shape looks up null, which matches no pair, and so
    // stays as it is. Shapes A, A and B give two pairs and three changed placements.
    movie->forEachPlacement([this](RenderChar& placement) {
        if (Shape* const replacement = _findReplacement(placement.character->asShape())) {
            placement.character = replacement;
        }
    });
    return true;
}

bool ReplaceableCharacter::_addPairFor(Shape& shape) {
    if (_findReplacement(&shape)) {
        return true;
    }
    Shape* const replacement = mem::create<ReplacedShape>(mem::defaultPool(), shape, *_replacement);
    if (replacement && _pairs.emplace(_pairs.end(), &shape, replacement) != _pairs.end()) {
        return true;
    }
    // A shape whose pair couldn't be stored belongs to nobody yet, so it has to go here.
    mem::destroy(mem::defaultPool(), replacement);
    return false;
}

Shape* ReplaceableCharacter::_findReplacement(Shape const* shape) const {
    for (Pair const& pair : _pairs) {
        // Matching the replacement as well makes a repeated call recognise placements already
        // changed, instead of building a twin of a twin.
        if (pair.placed == shape || pair.replacement == shape) {
            return pair.replacement;
        }
    }
    return nullptr;
}

} // namespace swf
