#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace fs {
class FILE_TEXT_READER;
class FILE_TEXT_WRITER;
} // namespace fs

namespace gsf2 {

/// The count of a variable that is no array, and the index of its value.
inline constexpr int scalar = -1;

/// A named value, or an array of them. A scalar answers only the index `scalar`, and an array only the
/// indices below its count.
class VAR_DESCRIPTOR {
public:
    enum Type { Bool = 1, Int, Float, Text, R2DV, R3DV, ARGB, Rect, File };

    static constexpr int maxCount = 1024;

    /// All elements are zero or empty. `count` is `scalar`, or from 1 to `maxCount`.
    static std::unique_ptr<VAR_DESCRIPTOR> Make(Type type, std::string name, int count);
    virtual ~VAR_DESCRIPTOR() = default;

    virtual Type GetType() const = 0;
    virtual bool Read(fs::FILE_TEXT_READER& reader, int index) = 0;
    virtual bool Write(fs::FILE_TEXT_WRITER& writer, int index) const = 0;
    /// The copy is not marked valueless.
    virtual std::unique_ptr<VAR_DESCRIPTOR> Clone() const = 0;

    char const* GetName() const { return _name.c_str(); }
    int GetCount() const { return _count; }

    /// Declared without a value.
    bool isValueless = false;

protected:
    VAR_DESCRIPTOR(std::string name, int count) : _name(std::move(name)), _count(count) {}

    /// Where the element lies; nothing for an index that is refused.
    std::optional<size_t> _slot(int index) const;

private:
    std::string _name;
    int _count;
};

/// The variables of one type.
template <VAR_DESCRIPTOR::Type id, class Element>
class TypedVariable final : public VAR_DESCRIPTOR {
public:
    static constexpr Type type = id;

    TypedVariable(std::string name, int count)
        : VAR_DESCRIPTOR(std::move(name), count), _elements(count == scalar ? 1 : count) {}

    Type GetType() const override { return type; }
    bool Read(fs::FILE_TEXT_READER& reader, int index) override;
    bool Write(fs::FILE_TEXT_WRITER& writer, int index) const override;
    std::unique_ptr<VAR_DESCRIPTOR> Clone() const override;

    /// Null for an index that is refused.
    Element const* Get(int index) const {
        std::optional<size_t> const slot = _slot(index);
        return slot ? &_elements[*slot] : nullptr;
    }

private:
    std::vector<Element> _elements;
};

/// 0 or 1.
using VAR_DESCRIPTOR_BOOL = TypedVariable<VAR_DESCRIPTOR::Bool, uint8_t>;
using VAR_DESCRIPTOR_INT = TypedVariable<VAR_DESCRIPTOR::Int, int32_t>;
using VAR_DESCRIPTOR_FLOAT = TypedVariable<VAR_DESCRIPTOR::Float, float>;
/// A valueless one holds no string, not even an empty one.
using VAR_DESCRIPTOR_TEXT = TypedVariable<VAR_DESCRIPTOR::Text, std::optional<std::string>>;
using VAR_DESCRIPTOR_R2DV = TypedVariable<VAR_DESCRIPTOR::R2DV, std::array<float, 2>>;
using VAR_DESCRIPTOR_R3DV = TypedVariable<VAR_DESCRIPTOR::R3DV, std::array<float, 3>>;
using VAR_DESCRIPTOR_ARGB = TypedVariable<VAR_DESCRIPTOR::ARGB, uint32_t>;
using VAR_DESCRIPTOR_RECT = TypedVariable<VAR_DESCRIPTOR::Rect, std::array<float, 4>>;
using VAR_DESCRIPTOR_FILE = TypedVariable<VAR_DESCRIPTOR::File, std::string>;

} // namespace gsf2
