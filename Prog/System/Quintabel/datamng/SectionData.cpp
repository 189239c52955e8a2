#include "datamng/SectionData.h"

#include "cstl/WeakHandle.h"
#include "datamng/BaseLoader.h"
#include "datamng/DataMng.h"
#include "datamng/FileFormat.h"
#include "datamng/FileRecord.h"
#include "ovs/Log.h"

namespace datamng {
namespace {

constexpr char const* logChannel = "datamng";

} // namespace

SectionData::SectionData(SectionEntry const& entry, mem::PoolPtr const& pool)
    : _pool(pool), _rootOffset(entry.rootOffset), _postLoaderId(entry.postLoaderId) {
    // Reference fields are read as pointers, whatever alignment the file asks for.
    size_t const alignment = std::max<size_t>(entry.alignment, alignof(ExtPointerData));
    if (auto* const data =
            mem::allocateArray<std::byte>(pool, mem::paddedSize(entry.size, alignment), alignment)) {
        _bytes = {data, entry.size};
    }
}

SectionData::~SectionData() {
    if (_isPostLoaded) {
        postLoaderOnBeforeUnload();
    }
    _references.clear();
    cstl::notifyDestroyed(_bytes.data(), _bytes.size());
    mem::freeArray(_pool, _bytes.data());
}

bool SectionData::resolveReferences(SectionEntry const& entry) {
    if (!_references.setCapacity(entry.referenceCount(), commonPool())) {
        return false;
    }
    for (uint32_t index = 0; index < entry.referenceCount(); ++index) {
        _references.push_back({entry.referenceOffset(index), {}});
    }
    std::ranges::sort(_references, {}, &Reference::offset);
    if (std::ranges::adjacent_find(_references, {}, &Reference::offset) != _references.end()) {
        return false;
    }
    for (Reference& reference : _references) {
        std::byte* const field = &_bytes[reference.offset];
        char const* const name =
            entry.fileName(cstl::ByteReader(field, sizeof(uint32_t), entry.byteOrder).read<uint32_t>());
        if (!name || !reference.file.assignFile(name)) {
            return false;
        }
        std::memcpy(field, static_cast<void const*>(&reference.file), sizeof(reference.file));
    }
    return true;
}

bool SectionData::postLoaderOnAfterLoad() {
    if (_isPostLoaded) {
        OVS_LOG_ERROR(logChannel) << "Attempting to call postloader for second time";
        return true;
    }
    if (_postLoaderId == format::datacompilePostLoader) {
        _isPostLoaded = _loadImage();
        return _isPostLoaded;
    }
    if (_postLoaderId != format::noPostLoader) {
        OVS_LOG_ERROR(logChannel) << "Unknown postloader id: " << _postLoaderId;
    }
    _isPostLoaded = true;
    return true;
}

bool SectionData::claim(void const* slot) {
    auto const offset = static_cast<uint32_t>(static_cast<std::byte const*>(slot) - _bytes.data());
    auto const found = std::ranges::lower_bound(_references, offset, {}, &Reference::offset);
    if (found == _references.end() || found->offset != offset || found->file.isNull()) {
        return false;
    }
    // The field holds the same record already, and from now on the count for it as well.
    found->file.getRecord()->addRef();
    found->file.reset();
    return true;
}

bool SectionData::_loadImage() {
    IExternalReferences* const references = this;
    datacompile::Loader image(_bytes.data(), _bytes.size(), references);
    if (!image.isLoaded()) {
        return false;
    }
    if (!image.directory().blockAt(root())) {
        OVS_LOG_ERROR(logChannel) << "The root offset " << _rootOffset
                                  << " lies outside the objects of its image";
        datacompile::Unloader(_bytes.data(), _bytes.size());
        return false;
    }
    _image = std::move(image);
    return true;
}

void SectionData::postLoaderOnBeforeUnload() {
    if (!_isPostLoaded) {
        OVS_LOG_ERROR(logChannel) << "Attempting to call postLoaderOnBeforeUnload() when "
                                     "postLoaderOnAfterLoad() was not called for this section";
    } else if (_postLoaderId == format::datacompilePostLoader) {
        if (std::exchange(_image, std::nullopt)) {
            datacompile::Unloader(_bytes.data(), _bytes.size());
        }
    } else if (_postLoaderId != format::noPostLoader) {
        OVS_LOG_ERROR(logChannel) << "Unknown postloader id: " << _postLoaderId;
    }
}

} // namespace datamng
