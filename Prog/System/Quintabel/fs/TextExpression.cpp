/*
 * Evaluates an expression while reading it, with no tree in between. `_readOperations` joins
 * operands by operator strength, `_readOperand` picks a reader by the first character, and
 * parentheses lead back to `_readOperations`. All share the reader's cursor, which ends up at the
 * first character that does not continue the expression. An error is reported where it is found,
 * and the empty value then passes up through every caller.
 */
#include "fs/TextExpression.h"

#include "cstl/Saturate.h"
#include "fs/FileTextReader.h"
#include "str/CString.h"

#include <algorithm>
#include <cctype>
#include <cstdlib>

namespace fs {
namespace {

/// Keeps a hostile text from exhausting the stack.
constexpr int maxDepth = 1000;
constexpr int maxConstantLength = 4;

/// 0 for a character that is no operator.
int strengthOf(char operation) {
    switch (operation) {
    case '*':
    case '/':
        return 4;
    case '+':
    case '-':
        return 2;
    default:
        return 0;
    }
}

} // namespace

// Stops before an operator weaker than `minimumStrength` and leaves it to the caller. In `2*3+4`
// the right side of `*` is read with minimum 4, so it ends at 3 and the sum is 6+4; in `2+3*4` the
// right side of `+` takes in the product, 12.
TextExpression::Value TextExpression::_readOperations(int minimumStrength, int depth) {
    Value left = _readOperand(depth);
    while (left) {
        int const strength = strengthOf(_reader.PeekChar());
        if (strength == 0 || strength < minimumStrength) {
            break;
        }
        char const operation = _reader.ReadChar();
        Value const right = _readOperations(strength, depth + 1);
        left = right ? _apply(operation, *left, *right) : std::nullopt;
    }
    return left;
}

TextExpression::Value TextExpression::_readOperand(int depth) {
    if (depth > maxDepth) {
        return _fail();
    }
    char const first = _reader.PeekChar();
    switch (first) {
    case '\'':
        return _readCharacterConstant();
    case '(':
        return _readParenthesised(depth);
    case '-': {
        _reader.ReadChar();
        Value const operand = _readOperand(depth + 1);
        // The sign applies to the next operand alone, so `-2*3` is (-2)*3.
        return operand ? _apply('-', 0, *operand) : std::nullopt;
    }
    case '0':
        return _readOctalOrHexadecimal();
    default:
        return first == '.' || std::isdigit(first) ? _readDecimal() : _fail();
    }
}

TextExpression::Value TextExpression::_readParenthesised(int depth) {
    _reader.ReadChar();
    // Minimum 0 starts afresh, so weak operators are taken in too: `(2+3)*4` is 20.
    Value const value = _readOperations(0, depth + 1);
    if (!value) {
        return value;
    }
    if (_reader.PeekChar() != ')') {
        return _fail("E0041: Syntax error: ')' expected");
    }
    _reader.ReadChar();
    return value;
}

TextExpression::Value TextExpression::_readCharacterConstant() {
    _reader.ReadChar();
    uint32_t value = 0;
    for (int length = 0; _reader.PeekChar() != '\''; ++length) {
        if (length == maxConstantLength || _reader.PeekChar() == '\0') {
            return _fail("E0042: Syntax error: ''' expected");
        }
        // Earlier characters move up a byte: `'AB'` gives 0x4142, or 16706. The unsigned cast
        // keeps a character above 127 from overwriting them with sign bits.
        value = value << 8 | static_cast<unsigned char>(_reader.ReadChar());
    }
    _reader.ReadChar();
    return static_cast<int32_t>(value);
}

TextExpression::Value TextExpression::_readOctalOrHexadecimal() {
    _reader.ReadChar();
    bool const isHexadecimal = str::toLower(_reader.PeekChar()) == 'x';
    if (isHexadecimal) {
        _reader.ReadChar();
    }
    // The full unsigned range is let through and reinterpreted: `0xFFFFFFFF` gives -1, and so does
    // anything larger.
    return static_cast<int32_t>(std::min<long long>(_readDigits(isHexadecimal ? 16 : 8), UINT32_MAX));
}

TextExpression::Value TextExpression::_readDecimal() {
    auto const whole = static_cast<int32_t>(std::min<long long>(_readDigits(10), INT32_MAX));
    if (_reader.PeekChar() != '.') {
        return whole;
    }
    // `ReadFloat` reports its own errors, so a changed count is passed on without a second
    // message.
    int const errorsBefore = _reader.GetErrorCount();
    double const fraction = _reader.ReadFloat();
    if (_reader.GetErrorCount() != errorsBefore) {
        return std::nullopt;
    }
    return cstl::saturate<int32_t>(whole + fraction);
}

TextExpression::Value TextExpression::_apply(char operation, int32_t left, int32_t right) {
    int64_t const wide = left;
    switch (operation) {
    case '+':
        return static_cast<int32_t>(wide + right);
    case '-':
        return static_cast<int32_t>(wide - right);
    case '*':
        return static_cast<int32_t>(wide * right);
    default:
        // Only `/` gets here, as `strengthOf` admits four operators. The 64-bit dividend lets
        // -2147483648 / -1 wrap instead of overflowing.
        return right == 0 ? _fail() : static_cast<int32_t>(wide / right);
    }
}

long long TextExpression::_readDigits(int base) {
    // The library would also take a sign, and so swallow the operator of "0+10".
    if (!std::isxdigit(_reader.PeekChar())) {
        return 0;
    }
    char* end = nullptr;
    long long const value = std::strtoll(_reader.GetCursor(), &end, base);
    _reader.SetCursor(end);
    return value;
}

TextExpression::Value TextExpression::_fail(char const* message) {
    _reader.output(ovs::MSG_ERROR, message);
    return std::nullopt;
}

} // namespace fs
