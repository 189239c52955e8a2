/*
 * Writes an image as a header, a class table and the objects grouped by class. Measuring and
 * writing share one routine, so both follow the same layout. The table and the pointers are first
 * written as zeros; `write` then goes back to fill them in, once sizes and positions are known.
 */
#include "datacompile/saver/Saver.h"

#include "datacompile/ImageFormat.h"
#include "ovs/Log.h"

namespace datacompile {
namespace {

/// Classes go by falling alignment, so that none needs padding in front of it, and then by rising id.
struct ClassKey {
    uint32_t alignment;
    rtti::TypeId typeId;

    bool operator<(ClassKey const& other) const {
        return alignment != other.alignment ? alignment > other.alignment : typeId < other.typeId;
    }
};

} // namespace

detail::ObjectField* Saver::find(void const* object, rtti::TypeId typeId) const {
    // Both address and type must match, so a base at its object's address is found separately.
    auto const found = _liveObjects.find({object, typeId});
    return found != _liveObjects.end() ? found->second : nullptr;
}

uint32_t Saver::alignment() const {
    uint32_t largest = 1;
    for (auto const& object : _objects.children()) {
        largest = std::max(largest, object->alignment(_platform));
    }
    return largest;
}

uint32_t Saver::measure() {
    detail::PlatformWriterSizeCalculator calculator;
    // The pointers gathered in this pass are dropped, as only the size is wanted.
    detail::WritePass pass{_platform, calculator, DummyListener::object};
    _writeHeaderAndObjects(pass);
    return calculator.getPosition();
}

bool Saver::write(IWriter& sink, ISaverPackingListener& listener) {
    DirectPlatformWriter direct(sink);
    SwappingPlatformWriter swapping(sink);
    detail::IPlatformWriter& writer = _platform.byteOrder == std::endian::native ? direct : swapping;
    detail::WritePass pass{_platform, writer, listener};
    ClassTable const table = _writeHeaderAndObjects(pass);
    uint32_t const end = sink.getPosition();

    for (detail::PointerField const* const pointer : pass.pointers) {
        sink.setPosition(pointer->position());
        // Fills 4 bytes. Where pointers are 8 bytes wide, the other 4 keep their zeros.
        writer.writeWord(pointer->storedValue());
    }
    // Entries were gathered in the order in which the classes were written, and fill the reserved
    // space from its start.
    sink.setPosition(table.position);
    for (ClassTable::Entry const& entry : table.entries) {
        writer.writeWord(entry.typeId);
        writer.writeWord(entry.total);
    }
    // Filling in has moved the sink back, so it is returned to the end of the image.
    sink.setPosition(end);

    // Tested after the writing, so on failure the sink already holds the whole output.
    if (!std::ranges::all_of(pass.pointers, &detail::PointerField::isResolved)) {
        OVS_LOG_ERROR("datacompile") << "A pointer leads out of the image being saved";
        return false;
    }
    return true;
}

Saver::ClassTable Saver::_writeHeaderAndObjects(detail::WritePass& pass) {
    // Clears positions left by an earlier pass, such as `measure`, which would make unwritten
    // fields look resolved.
    _objects.reset();
    std::map<ClassKey, std::vector<detail::Field*>> classes;
    for (auto const& object : _objects.children()) {
        classes[{object->alignment(_platform), object->typeId()}].push_back(object.get());
    }

    detail::IPlatformWriter& writer = pass.writer;
    uint32_t const objectAlignment = alignment();
    writer.align(format::headerAlignment);
    // The low bits hold the alignment as a power of two, so 8 is stored as 3, with the class count
    // above them.
    writer.writeWord(static_cast<uint32_t>(classes.size()) << format::classCountShift |
                     std::countr_zero(objectAlignment));
    ClassTable table{writer.getPosition(), {}};
    writer.writeZeros(classes.size() * format::classEntrySize);
    writer.align(objectAlignment);

    for (auto const& [key, objects] : classes) {
        uint32_t const start = writer.getPosition();
        for (detail::Field* const object : objects) {
            object->write(pass, detail::Field::Role::topLevel);
        }
        // The total includes padding between the objects of the class, not just their own bytes.
        table.entries.push_back({key.typeId, writer.getPosition() - start});
    }
    return table;
}

} // namespace datacompile
