#pragma once

#include "cstl/ArrayRuntime.h"
#include "datacompile/FieldValue.h"
#include "str/Prop.h"

namespace datainstance {
class PointerTranslator;
}

namespace anim {

/// The named parameters of one kind: `float`, `unsigned` or `str::Prop`.
template <class T>
struct ParameterHolder {
    DECLARE_TYPE_ID(ParameterHolder, rtti::templateId("anim::ParameterHolder", rtti::typeId<T>));

    struct Param {
        DECLARE_TYPE_ID(Param, rtti::templateId("anim::ParameterHolder::Param", rtti::typeId<T>));

        Param() = default;
        explicit Param(datacompile::Input& in);

        str::Prop name;
        std::conditional_t<std::is_same_v<T, str::Prop>, T, datacompile::detail::FieldValue<T>> value;
    };

    static constexpr uint32_t notFound = 0xFFFFFFFF;

    explicit ParameterHolder(uint32_t capacity) : params(capacity), count(0) {}
    explicit ParameterHolder(datacompile::Input& in);
    ParameterHolder(ParameterHolder const& source, datainstance::PointerTranslator& translator);

    uint32_t indexOf(char const* name) const;
    T const& valueAt(uint32_t index) const { return params[index].value; }

    /// False when the name is taken or the holder is full.
    bool add(char const* name, T const& value);

    /// Gives back the unused slots. Not for a holder in an image.
    void shrinkToFit();

    /// Image hook.
    bool _Validator() const { return count <= params.size(); }

    /// The first `count` are in use.
    cstl::ArrayRuntime<Param> params;
    uint32_t count;
};

extern template struct ParameterHolder<float>;
extern template struct ParameterHolder<unsigned>;
extern template struct ParameterHolder<str::Prop>;

IMAGE_LAYOUT(ParameterHolder<float>, 12, (params, 0), (count, 8));
IMAGE_LAYOUT(ParameterHolder<float>::Param, 8, (name, 0), (value, 4));
IMAGE_LAYOUT(ParameterHolder<str::Prop>::Param, 8, (name, 0), (value, 4));

} // namespace anim
