#pragma once

#include "datacompile/saver/ISaverPackingListener.h"
#include "datacompile/saver/Platform.h"
#include "datacompile/saver/PlatformWriter.h"

#include <memory>
#include <span>
#include <vector>

/// Descriptions of live data, from which a `Saver` lays it out for a target. They form trees, in which a
/// parent owns its children. The data must stay as it is until it has been written.
namespace datacompile::detail {

class PointerField;

/// One run over the fields of an image.
struct WritePass {
    Platform const& platform;
    IPlatformWriter& writer;
    ISaverPackingListener& listener;
    /// The pointers written so far, whose values are filled in at the end.
    std::vector<PointerField const*> pointers = {};
};

class Field {
public:
    /// How a field occurs, which some targets' tail padding depends on.
    enum class Role { topLevel, base, member };

    static constexpr uint32_t notWritten = ~0u;

    Field(Field const&) = delete;
    Field& operator=(Field const&) = delete;
    virtual ~Field() = default;

    /// For an array, that of its elements; 0 for plain data.
    virtual rtti::TypeId typeId() const { return 0; }
    virtual uint32_t alignment(Platform const& platform) const = 0;

    /// The description of a live object: this field or one of its parts. Null when there is none.
    virtual Field* find(void const* /*object*/, rtti::TypeId /*typeId*/) { return nullptr; }

    /// Pads to the field's alignment and writes it.
    void write(WritePass& pass, Role role);

    /// Where the latest pass put the field.
    uint32_t position() const { return _position; }

protected:
    Field() = default;

    virtual void _writeContents(WritePass& pass, Role role) = 0;

private:
    uint32_t _position = notWritten;
};

/// Consecutive numbers of 1, 2, 4 or 8 bytes. Runs of single bytes are never reordered.
class PlainField final : public Field {
public:
    template <class T>
    explicit PlainField(T const* values, size_t count = 1)
        : _values(values), _valueSize(sizeof(T)), _count(count) {
        static_assert(std::is_arithmetic_v<T> || std::is_enum_v<T>);
    }

    uint32_t alignment(Platform const& platform) const override;

private:
    void _writeContents(WritePass& pass, Role role) override;

    void const* _values;
    uint32_t _valueSize;
    size_t _count;
};

/// A pointer to `offset` bytes into another field of the image, or null.
class PointerField final : public Field {
public:
    explicit PointerField(Field const* target = nullptr, uint32_t offset = 0)
        : _target(target), _offset(offset) {}

    /// For a target that is described later than the pointer.
    void setTarget(Field const* target, uint32_t offset = 0);

    uint32_t alignment(Platform const& platform) const override { return platform.pointerAlignment(); }

    /// False for a target that is not part of the image.
    bool isResolved() const { return !_target || _target->position() != notWritten; }
    uint32_t storedValue() const;

private:
    void _writeContents(WritePass& pass, Role role) override;

    Field const* _target;
    uint32_t _offset;
};

/// A field that consists of others.
class AggregatorField : public Field {
public:
    /// Appends a child: a member of an object, or an element of an array.
    template <class Child, class... Args>
    Child& add(Args&&... args) {
        return static_cast<Child&>(
            *_children.emplace_back(std::make_unique<Child>(std::forward<Args>(args)...)));
    }

    Field* find(void const* object, rtti::TypeId typeId) override;

protected:
    std::vector<std::unique_ptr<Field>> _children;
};

/// Equal elements, one after the other.
class ArrayField final : public AggregatorField {
public:
    rtti::TypeId typeId() const override { return _children.empty() ? 0 : _children.front()->typeId(); }
    uint32_t alignment(Platform const& platform) const override;

private:
    void _writeContents(WritePass& pass, Role role) override;
};

/// An object with its bases and members.
class ObjectField final : public AggregatorField {
public:
    enum class VirtualTable { none, declared };

    ObjectField(void const* object, rtti::TypeId typeId, uint32_t declaredAlignment = 1,
                VirtualTable virtualTable = VirtualTable::none)
        : _object(object),
          _typeId(typeId),
          _declaredAlignment(declaredAlignment),
          _virtualTable(virtualTable) {}

    /// Appends a base; the arguments are those of the constructor.
    template <class... Args>
    ObjectField& addBase(Args&&... args) {
        return *_bases.emplace_back(std::make_unique<ObjectField>(std::forward<Args>(args)...));
    }

    rtti::TypeId typeId() const override { return _typeId; }
    uint32_t alignment(Platform const& platform) const override;
    Field* find(void const* object, rtti::TypeId typeId) override;

private:
    void _writeContents(WritePass& pass, Role role) override;

    bool _needsVirtualTable() const {
        return _virtualTable == VirtualTable::declared || _inheritsVirtualTable();
    }
    bool _inheritsVirtualTable() const;
    std::vector<ObjectField*> _orderedBases(Platform::BaseOrder order) const;
    bool _hasTailPadding(Platform::TailPadding padding, Role role) const;

    void const* _object;
    rtti::TypeId _typeId;
    uint32_t _declaredAlignment;
    VirtualTable _virtualTable;
    std::vector<std::unique_ptr<ObjectField>> _bases;
};

/// `Field::find` over a list of fields.
Field* findIn(auto const& fields, void const* object, rtti::TypeId typeId) {
    for (auto const& field : fields) {
        if (Field* const found = field->find(object, typeId)) {
            return found;
        }
    }
    return nullptr;
}

} // namespace datacompile::detail
