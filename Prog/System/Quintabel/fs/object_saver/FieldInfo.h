#pragma once

#include "fs/object_saver/ObjWriter.h"

#include <memory>
#include <optional>
#include <vector>

namespace fs::object_saver {

class AggregateInfo;
class ObjectInfo;

/// One field of a live object. What it refers to must outlive it.
class FieldInfo {
public:
    virtual ~FieldInfo() = default;

    virtual uint32_t getAlignment(PlatformInfo const& platform) const = 0;

    /// Pads to the field's alignment and writes it.
    bool write(IObjWriter& writer) {
        return writer.align(getAlignment(writer.platform())) && _writeContents(writer);
    }

    /// Fills in references, once all objects have been written.
    virtual bool fixUp(IObjWriter&) { return true; }

    /// Whether the field brings its object's virtual-table pointer.
    virtual bool suppliesVirtualTable() const { return false; }

protected:
    virtual bool _writeContents(IObjWriter& writer) = 0;
};

/// Fields in order, which the chain owns.
class FieldChain {
public:
    template <class Field, class... Args>
    Field& add(Args&&... args) {
        return static_cast<Field&>(
            *_fields.emplace_back(std::make_unique<Field>(std::forward<Args>(args)...)));
    }

    /// Fails for a reference to an object that was not written.
    bool fixUpFields(IObjWriter& writer);

protected:
    /// Stops at the first field that fails.
    bool _writeFields(IObjWriter& writer);
    uint32_t _firstAlignment(PlatformInfo const& platform) const;

    std::vector<std::unique_ptr<FieldInfo>> _fields;
};

/// Consecutive values of one kind.
class FieldInfoArrayField final : public FieldInfo {
public:
    FieldInfoArrayField(void const* source, FieldKind kind, size_t count = 1)
        : _source(source), _kind(kind), _count(count) {}

    uint32_t getAlignment(PlatformInfo const& platform) const override { return platform.alignmentOf(_kind); }

private:
    bool _writeContents(IObjWriter& writer) override { return writer.writeValues(_source, _kind, _count); }

    void const* _source;
    FieldKind _kind;
    size_t _count;
};

/// A pointer that is stored as null.
class FieldInfoPointer : public FieldInfo {
public:
    uint32_t getAlignment(PlatformInfo const& platform) const override { return platform.pointerAlignment; }

protected:
    bool _writeContents(IObjWriter& writer) override {
        return writer.writeZeros(writer.platform().pointerSize);
    }
};

/// A pointer that is stored as the output position of its target.
class FieldInfoObjectRef final : public FieldInfoPointer {
public:
    explicit FieldInfoObjectRef(ObjectInfo const& target) : _target(target) {}

    bool fixUp(IObjWriter& writer) override;

private:
    bool _writeContents(IObjWriter& writer) override;

    ObjectInfo const& _target;
    std::optional<uint64_t> _position;
};

/// A member that is an object, an array of objects or a union.
class FieldInfoObjectEmd : public FieldInfo {
public:
    explicit FieldInfoObjectEmd(AggregateInfo& aggregate) : _aggregate(aggregate) {}

    uint32_t getAlignment(PlatformInfo const& platform) const override;
    bool fixUp(IObjWriter& writer) override;

protected:
    bool _writeContents(IObjWriter& writer) override;

private:
    AggregateInfo& _aggregate;
};

using FieldInfoUnionEmd = FieldInfoObjectEmd;

/// A base class. It can be written only once.
class FieldInfoObjectInh final : public FieldInfoObjectEmd {
public:
    explicit FieldInfoObjectInh(ObjectInfo& base);

    uint32_t getAlignment(PlatformInfo const& platform) const override;
    bool suppliesVirtualTable() const override;

private:
    bool _writeContents(IObjWriter& writer) override;

    ObjectInfo& _base;
};

/// Several fields that count as one, aligned like the first.
class FieldInfoGroup final : public FieldInfo, public FieldChain {
public:
    uint32_t getAlignment(PlatformInfo const& platform) const override { return _firstAlignment(platform); }
    bool fixUp(IObjWriter& writer) override { return fixUpFields(writer); }

private:
    bool _writeContents(IObjWriter& writer) override { return _writeFields(writer); }
};

/// Nothing but padding.
class FieldInfoDummyAlign final : public FieldInfo {
public:
    explicit FieldInfoDummyAlign(uint32_t alignment) : _alignment(alignment) {}

    uint32_t getAlignment(PlatformInfo const&) const override { return _alignment; }

private:
    bool _writeContents(IObjWriter&) override { return true; }

    uint32_t _alignment;
};

} // namespace fs::object_saver
