#pragma once

#include "game/model/BaseNode.h"
#include "math/Matrix.h"
#include "net/rpc/Argument.h"

#include <string>

// The kinds of node. A setter that changes the value tells the node's observers and then its parent's; one
// that doesn't tells nobody. The node may be gone when a setter returns.
namespace model {

/// A node that only has children.
class GroupNode final : public NodeDeclarator<GroupNode> {
public:
    explicit GroupNode(char const* name) : NodeDeclarator(name) {}
};

/// The kind `Kind`, whose value is a `T` that travels like an argument of a call.
template <class Kind, class T>
class ScalarNode : public NodeDeclarator<Kind> {
public:
    explicit ScalarNode(char const* name) : NodeDeclarator<Kind>(name) {}

    T getValue() const { return _value; }

    void setValue(T value) {
        if (value != _value) {
            _value = value;
            this->_notifyChange();
        }
    }

    /// Puts an earlier value back without telling anybody.
    void restoreValue(T value) { _value = value; }

    bool writeValue(net::rpc::StreamBoth& stream) const override {
        net::rpc::Argument<T>::write(stream, _value);
        return true;
    }

    void readValue(net::rpc::StreamBoth& stream) override {
        T const value = net::rpc::Argument<T>::read(stream);
        if (stream.ok()) {
            setValue(value);
        }
    }

private:
    T _value{};
};

class BoolNode final : public ScalarNode<BoolNode, bool> {
public:
    using ScalarNode::ScalarNode;
};

class IntNode final : public ScalarNode<IntNode, int32_t> {
public:
    using ScalarNode::ScalarNode;
};

class FloatNode final : public ScalarNode<FloatNode, float> {
public:
    using ScalarNode::ScalarNode;
};

class CharNode final : public NodeDeclarator<CharNode> {
public:
    explicit CharNode(char const* name) : NodeDeclarator(name) {}

    char const* getValue() const { return _value.orEmpty(); }

    /// Null stands for the empty text. When the pool is exhausted that is logged, and the old text stays.
    void setValue(char const* text);

    /// Puts an earlier text back without telling anybody.
    void restoreValue(std::string const& text) { _assign(text.c_str()); }

    bool writeValue(net::rpc::StreamBoth& stream) const override;
    void readValue(net::rpc::StreamBoth& stream) override;

private:
    bool _assign(char const* text);

    PooledText _value;
};

/// Four floats, which only a peer or a record file sets.
class ColorNode final : public NodeDeclarator<ColorNode> {
public:
    explicit ColorNode(char const* name) : NodeDeclarator(name) {}

    math::Vector4 const& getValue() const { return _value; }

    bool writeValue(net::rpc::StreamBoth& stream) const override;
    void readValue(net::rpc::StreamBoth& stream) override;

private:
    math::Vector4 _value = math::v4Zero;
};

class MatrixNode final : public NodeDeclarator<MatrixNode> {
public:
    explicit MatrixNode(char const* name) : NodeDeclarator(name) {}

    math::Matrix43 const& getValue() const { return _value; }
    void setValue(math::Matrix43 const& value);

    bool writeValue(net::rpc::StreamBoth& stream) const override;
    void readValue(net::rpc::StreamBoth& stream) override;

private:
    math::Matrix43 _value = math::mZero;
};

} // namespace model
