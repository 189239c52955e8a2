# Writes the text file INPUT as the C++ header OUTPUT; see embed_files().
file(READ ${INPUT} text)
cmake_path(GET INPUT FILENAME name)
string(MAKE_C_IDENTIFIER ${name} identifier)
file(WRITE ${OUTPUT} "#pragma once
#include <string_view>
namespace embedded {
inline constexpr std::string_view ${identifier} = R\"embedded(${text})embedded\";
}
")
