/*
 * Takes an image through parsing, building, deferred checks, validators and post-creators, in that
 * order, since each stage counts on what the one before has established. A failure between parsing
 * and the post-creators sends the image to destroyImage, which the Unloader uses too. That runs
 * the destructor hooks and then rewrites the class ids in the image itself, so that a later parse
 * finds no typed blocks there.
 */
#include "datacompile/Loader.h"

#include "cstl/ByteReader.h"
#include "cstl/Unaligned.h"
#include "cstl/WeakHandle.h"
#include "datacompile/ClassesTable.h"
#include "datacompile/Input.h"
#include "ovs/Log.h"

#include <ranges>

namespace datacompile {
namespace {

constexpr char const* logChannel = "datacompile::Loader";
constexpr unsigned phaseCount = 8;

/// Calls `visit(type, address)` for the parts of each object of the block, innermost first.
template <class Visitor>
void forEachPart(ClassBlock const& block, Visitor visit) {
    size_t const count = block.objectCount();
    for (size_t index = 0; index < count; ++index) {
        for (NestedObject const& part : block.type->nested) {
            visit(*part.type, block.object(index) + part.offset);
        }
    }
}

/// Makes every class plain data, so that nothing can destroy or build its objects again.
void retireClasses(void* image) {
    uint32_t const classCount =
        cstl::ByteReader(image, format::headerWordSize).read<uint32_t>() >> format::classCountShift;
    // The byte totals stay as they are, so a later parse still yields the image size. The class
    // count is within bounds because the image has been parsed before.
    std::byte* const entries = static_cast<std::byte*>(image) + format::headerWordSize;
    for (uint32_t index = 0; index < classCount; ++index) {
        cstl::storeUnaligned(entries + index * format::classEntrySize, format::plainDataId);
    }
}

void destroyImage(void* image, ImageDirectory const& directory) {
    for (ClassBlock const& block : std::views::reverse(directory.blocks())) {
        block.destroyObjects();
    }
    retireClasses(image);
    cstl::notifyDestroyed(image, directory.imageSize());
}

void countObjects(ImageDirectory const& directory) {
    ClassesTable::resetObjectCounts();
    for (ClassBlock const& block : directory.blocks()) {
        if (block.type) {
            block.type->objectCount += static_cast<uint32_t>(block.objectCount());
        }
    }
}

void logRefusal(char const* problem, rtti::TypeId typeId) {
    OVS_LOG_ERROR(logChannel) << "Refusing a damaged image: " << problem << " (class "
                              << reinterpret_cast<void const*>(uintptr_t{typeId}) << ")";
}

} // namespace

Loader::Loader(void* image, size_t available, IExternalReferences* references) : _image(image) {
    // Parsing writes nothing to the image, so a refusal here leaves nothing to destroy.
    if (char const* const problem = _directory.parse(image, available)) {
        OVS_LOG_ERROR(logChannel) << "Refusing a damaged image: " << problem;
        return;
    }
    if (_directory.hasUnknownTypes()) {
        OVS_LOG_FATAL(logChannel) << "Some rtti records not found in table, aborting load";
    }
    if (_directory.hasInterfaces()) {
        OVS_LOG_FATAL("datacompile") << "Attempt to create interface";
    }
    countObjects(_directory);

    Input in(_directory, references);
    _buildObjects(in);
    in.finishChecks();
    if (in.problem()) {
        logRefusal(in.problem(), in.problemClass());
    } else if (!_directory.hasUnknownTypes()) {
        // An image with unknown types doesn't get here, so _isLoaded stays false and the objects
        // already built are destroyed below.
        rtti::TypeId const invalidClass = _findInvalidClass();
        _isLoaded = invalidClass == 0;
        if (!_isLoaded) {
            logRefusal("an object is not valid", invalidClass);
        }
    }

    if (_isLoaded) {
        _runPostCreators();
    } else {
        destroyImage(image, _directory);
    }
}

void Loader::_buildObjects(Input& in) {
    // Goes on after a problem has been noted, because destroyImage runs the destructor hooks over
    // whole blocks and must find constructed objects there.
    for (ClassBlock const& block : _directory.blocks()) {
        if (block.type) {
            in.build(block);
        }
    }
}

rtti::TypeId Loader::_findInvalidClass() const {
    rtti::TypeId invalidClass = 0;
    for (ClassBlock const& block : _directory.blocks()) {
        if (block.type && block.type->hasValidators) {
            // An owner's validator relies on those of its parts, so the first failure ends the checking.
            forEachPart(block, [&](TypeInfo const& type, void const* part) {
                if (invalidClass == 0 && type.validator && !type.validator(part)) {
                    invalidClass = type.typeId;
                }
            });
        }
    }
    return invalidClass;
}

void Loader::_runPostCreators() const {
    // A pass covers the whole image before the next begins, so a hook in pass 1 can rely on what
    // pass 0 did in other objects.
    for (unsigned phase = 0; phase < phaseCount; ++phase) {
        unsigned const phaseBit = 1u << phase;
        for (ClassBlock const& block : _directory.blocks()) {
            if (block.type && (block.type->phaseMask & phaseBit) != 0) {
                forEachPart(block, [&](TypeInfo const& type, void* part) {
                    // The mask of the record joins those of its parts. With an owner in pass 0 and
                    // a member in pass 2 it is 5, so both passes visit both parts and this test
                    // picks the right one. A set bit implies a hook, so the pointer needs no test.
                    if ((type.phaseMask & phaseBit) != 0) {
                        type.postCreator(part);
                    }
                });
            }
        }
    }
}

Unloader::Unloader(void* image, size_t available) {
    ImageDirectory directory;
    // Null means success. An image that was destroyed before also parses, but its blocks have no
    // type, so no hook runs.
    if (!directory.parse(image, available)) {
        countObjects(directory);
        destroyImage(image, directory);
    }
    _size = directory.imageSize();
}

} // namespace datacompile
