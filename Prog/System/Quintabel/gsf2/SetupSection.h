#pragma once

#include "gsf2/GsfSection.h"
#include "gsf2/VarDescriptor.h"

#include <span>

namespace gsf2 {

/// A list of typed variables. Names compare in any case, and the first variable of the name and type wins.
class SETUP_SECTION final : public GSF_SECTION {
public:
    static constexpr Type type = Setup;

    Type GetType() const override { return type; }

    std::span<std::unique_ptr<VAR_DESCRIPTOR> const> GetVariables() const { return _variables; }
    VAR_DESCRIPTOR const* FindVariable(VAR_DESCRIPTOR::Type variableType, char const* name) const;

    /// The element of a variable of the class `Variable`, or null.
    template <class Variable>
    auto const* Find(char const* name, int index = scalar) const {
        auto const* const variable = static_cast<Variable const*>(FindVariable(Variable::type, name));
        return variable ? variable->Get(index) : nullptr;
    }

    /// False, leaving `out` alone, when there is no such variable or element.
    bool GetBool(char const* name, bool* out, int index = scalar) const;
    bool GetInt(char const* name, int32_t* out, int index = scalar) const;
    bool GetFloat(char const* name, float* out, int index = scalar) const;
    bool GetARGB(char const* name, uint32_t* out, int index = scalar) const;
    /// The text stays the section's. A valueless variable gives null.
    bool GetText(char const* name, char const** out, int index = scalar) const;

private:
    bool _readLine(_GSF_TEXT_READER& reader) override;
    bool _writeLines(fs::FILE_TEXT_WRITER& writer) const override;

    std::vector<std::unique_ptr<VAR_DESCRIPTOR>> _variables;
};

} // namespace gsf2
