#pragma once

#include "cstl/VectorFixArray.h"
#include "datacompile/ext/sbf2/InPlace.h"
#include "ovs/Log.h"
#include "sbf2/HdlImport.h"

namespace sbf2::ext {

/// Base of an importer whose entries are data images with a `Data` as their root. It builds them in place and
/// keeps a list of up to `capacity`. Their memory stays the loader's. It logs under its type name.
template <class Data, uint32_t capacity>
class DatacompileMultiImporter : public HDL_IMPORT {
public:
    bool OnLoadContent(ImportContent const& content) override {
        if (content.version != _version) {
            OVS_LOG_ERROR(GetTypeName())
                << "Wrong version: expected " << _version << ", provided " << content.version;
            return false;
        }
        if (_records.full()) {
            OVS_LOG_ERROR(GetTypeName()) << "Trying to import more than " << capacity
                                         << " items. Enlarge pool capacity in code to fix this error.";
            return false;
        }
        Data* const data = datacompile::ext::sbf2::loadInPlace<Data>(nullptr, content.data, content.reader);
        if (!data) {
            return false;
        }
        _records.push_back({data, content.entry, &content.loader});
        _onLoaded(*data);
        return true;
    }

    void OnUnloadContent(ImportContent const& content) override {
        Record* const record = std::ranges::find_if(_records, [&](Record const& each) {
            return each.entry == content.entry && each.loader == &content.loader;
        });
        if (record == _records.end()) {
            OVS_LOG_ERROR(GetTypeName()) << "Failed to find and unimport data by handle: " << content.entry
                                         << " and loader: " << static_cast<void const*>(&content.loader);
            return;
        }
        _onUnloading(*record->data);
        _records.eraseUnordered(record);
        datacompile::ext::sbf2::destroyInPlace(content.data, content.reader);
    }

protected:
    struct Record {
        Data* data;
        EntryHandle entry;
        SBF_LOADER_FAST const* loader;
    };

    DatacompileMultiImporter(char const* typeName, uint32_t version)
        : HDL_IMPORT(typeName), _version(version) {}

    /// The chance to complete `data` before anybody uses it.
    virtual void _onLoaded(Data& /*data*/) {}
    /// The last chance to let go of `data`.
    virtual void _onUnloading(Data const& data) = 0;

    cstl::VectorFixArray<Record, capacity> _records;

private:
    uint32_t const _version;
};

} // namespace sbf2::ext
