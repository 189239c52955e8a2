#pragma once

#include "cstl/ImageLayout.h"
#include "cstl/TypeId.h"

#include <cstdint>
#include <cstring>
#include <string>
#include <string_view>

namespace str {

namespace detail {

/// One interned text.
struct Entry {
    /// The CRC-32 of the text.
    uint32_t key;
    std::string text;
    mutable uint32_t references = 0;
};

/// What a `Prop` designates in a data image, until it is loaded.
struct ImageEntry {
    DECLARE_TYPE_ID(ImageEntry, typeIdOfName("str::detail::Entry"));

    explicit ImageEntry(datacompile::Input&) {}

    uint32_t unused[2];
    /// Stays as stored, so that a `Prop` can read it whichever of the two is built first.
    char const* storedText;
    uint32_t unusedTail;
};

IMAGE_LAYOUT(ImageEntry, 16, (storedText, 8));

} // namespace detail

/// The process's table of interned texts. It has no lock: strings are interned, copied and released by one
/// thread at a time.
class PropManager {
public:
    /// Finds or makes the entry, and counts one reference.
    static detail::Entry const* add(std::string_view text);
    /// Removes an entry that nobody refers to any more.
    static void erase(detail::Entry const* entry);
    static size_t size();
};

/// A handle to an interned string, or the null string. Equal texts share one record, so handles compare by
/// address. See PropManager about threads.
class Prop {
public:
    static Prop const nullString;
    static Prop const emptyString;

    constexpr Prop() : _entry(nullptr) {}
    /// A null text gives the null string.
    Prop(char const* text) : _entry(text ? PropManager::add(text) : nullptr) {}
    explicit Prop(std::string_view text) : _entry(PropManager::add(text)) {}
    Prop(Prop const& other);
    Prop(Prop&& other) noexcept;
    Prop& operator=(Prop other) noexcept;
    ~Prop();

    /// Interns the text that a data image stores.
    template <cstl::ImageInput Input>
    explicit Prop(Input& in) {
        auto const* const stored = in.template target<detail::ImageEntry const>(&_entry);
        char const* const text = stored ? in.stringTarget(&stored->storedText) : nullptr;
        bool const isUsable = text && in.require(strnlen(text, maxStoredLength + 1) <= maxStoredLength,
                                                 "an interned text is too long");
        _entry = isUsable ? PropManager::add(text) : nullptr;
        in.record(this);
    }

    /// Image hook.
    void _Destructor() { *this = Prop(); }

    bool isNull() const { return _entry == nullptr; }
    /// True for the null string too.
    bool empty() const { return length() == 0; }
    size_t length() const { return view().size(); }

    /// "" for the null string.
    char const* c_str() const { return _entry ? _entry->text.c_str() : ""; }
    std::string_view view() const { return _entry ? std::string_view(_entry->text) : std::string_view(); }

    /// The CRC-32 of the text.
    uint32_t key() const { return _entry ? _entry->key : 0; }

    bool operator==(Prop const&) const = default;

private:
    /// Far above real ones. Many pointers may lead into one text, and each is searched for by itself.
    static constexpr size_t maxStoredLength = 65535;

    detail::Entry const* _entry;
};

} // namespace str
