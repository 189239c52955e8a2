#pragma once

#include <cstdint>
#include <optional>

namespace fs {

class FILE_TEXT_READER;

/// Evaluates the integer expression at a reader's cursor, for `FILE_TEXT_READER::ReadExpression`.
/// Arithmetic wraps at 32 bits.
class TextExpression {
public:
    /// Nothing after an error, which the reader has then reported.
    using Value = std::optional<int32_t>;

    explicit TextExpression(FILE_TEXT_READER& reader) : _reader(reader) {}

    Value evaluate() { return _readOperations(0, 0); }

private:
    Value _readOperations(int minimumStrength, int depth);
    Value _readOperand(int depth);
    Value _readParenthesised(int depth);
    Value _readCharacterConstant();
    Value _readOctalOrHexadecimal();
    Value _readDecimal();
    Value _apply(char operation, int32_t left, int32_t right);
    long long _readDigits(int base);
    Value _fail(char const* message = "E0042: Syntax error");

    FILE_TEXT_READER& _reader;
};

} // namespace fs
