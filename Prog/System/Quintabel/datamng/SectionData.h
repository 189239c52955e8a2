#pragma once

#include "cstl/ArrayPooled.h"
#include "datacompile/Input.h"
#include "datacompile/Loader.h"
#include "datamng/ExtPtr.h"

#include <optional>

namespace datamng {

struct SectionEntry;

/// The bytes of one logical file in memory. The loader that reads them owns them at first, then the file's
/// record.
class SectionData final : private datacompile::IExternalReferences {
public:
    /// A field of the data that leads into another file.
    struct Reference {
        uint32_t offset;
        /// The section holds the reference until an object of its image takes it over, which leaves this
        /// null. So in a section of plain data the fields may be read, but not assigned to.
        ExtPointerData file;
    };

    /// Allocates room for the data; `bytes()` is empty when `pool` has none.
    SectionData(SectionEntry const& entry, mem::PoolPtr const& pool);
    SectionData(SectionData const&) = delete;
    SectionData& operator=(SectionData const&) = delete;
    ~SectionData();

    std::span<std::byte> bytes() const { return _bytes; }
    uint32_t rootOffset() const { return _rootOffset; }
    void* root() const { return _bytes.data() + _rootOffset; }

    /// Replaces the name indices that `entry` lists by references to those files. False when one is bad.
    bool resolveReferences(SectionEntry const& entry);
    std::span<Reference const> references() const { return _references; }

    /// Builds the objects, if the data is an image. False, with an error logged, when the image is refused.
    bool postLoaderOnAfterLoad();
    bool isPostLoaded() const { return _isPostLoaded; }

    /// Ends the life of the objects, as the destructor does. They cannot be built again.
    void postLoaderOnBeforeUnload();

    /// Null unless the data is an image whose objects are built.
    datacompile::ImageDirectory const* directory() const { return _image ? &_image->directory() : nullptr; }

private:
    bool claim(void const* slot) override;
    bool _loadImage();

    mem::PoolPtr _pool;
    std::span<std::byte> _bytes;
    uint32_t _rootOffset;
    uint32_t _postLoaderId;
    /// Sorted by offset.
    cstl::ArrayPooled<Reference> _references;
    std::optional<datacompile::Loader> _image;
    bool _isPostLoaded = false;
};

} // namespace datamng
