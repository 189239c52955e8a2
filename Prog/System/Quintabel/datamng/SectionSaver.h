#pragma once

#include "datacompile/saver/ISaverPackingListener.h"
#include "datacompile/saver/IWriter.h"

#include <string>
#include <vector>

namespace fs {
class FILE_STREAM;
}

namespace datamng {

/// The sink and the listener of a `datacompile::Saver` that writes one section. It passes the image on to a
/// stream, and collects the references to other files for the section's reference table.
class SectionSaver final : public datacompile::IWriter, public datacompile::ISaverPackingListener {
public:
    struct Reference {
        std::string fileName;
        uint32_t position;

        bool operator==(Reference const&) const = default;
    };

    /// The stream stays the caller's.
    SectionSaver(std::string name, fs::FILE_STREAM& stream) : _name(std::move(name)), _stream(stream) {}

    void write(void const* data, size_t size) override;
    uint32_t getPosition() override;
    void setPosition(uint32_t position) override;

    void onArray() override {}
    void onObject(void const* object, uint32_t outputPosition, rtti::TypeId typeId) override;

    std::vector<Reference> const& references() const { return _references; }

private:
    std::string _name;
    fs::FILE_STREAM& _stream;
    std::vector<Reference> _references;
};

} // namespace datamng
