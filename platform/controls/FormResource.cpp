/*
 * Turns a parsed layout file into live controls. The loaders read the tree of lines, check its
 * root and hand child lines to addControl, which looks up the kind and has add create, configure
 * and insert the control. Panels send their own children back through addControl, so nesting in
 * the file becomes nesting of containers. Attributes that are missing or malformed mostly leave
 * the control's defaults in place.
 */
#include "platform/controls/FormResource.h"

#include "platform/controls/Button.h"
#include "platform/controls/CheckButton.h"
#include "platform/controls/ColorPicker.h"
#include "platform/controls/EditField.h"
#include "platform/controls/Footer.h"
#include "platform/controls/Form.h"
#include "platform/controls/Header.h"
#include "platform/controls/LayoutNode.h"
#include "platform/controls/ListView.h"
#include "platform/controls/Popup.h"
#include "platform/controls/ScrollPanel.h"
#include "platform/io/Paths.h"

namespace platform {
namespace {

using namespace Tizen::Ui;
using namespace Tizen::Ui::Controls;

// Declared early because configuring a panel and adding a control call each other.
void addControl(LayoutNode const& node, Container& container);

/// Calls the setter when the file gives a value.
template <typename Target, typename Setter, typename Value>
void set(Target& target, Setter setter, std::optional<Value> const& value) {
    if (value) {
        (target.*setter)(*value);
    }
}

// Works on a copy of the current style, so what the file leaves out keeps the value the control's
// constructor chose. Header lines come through here too, since a Header is a Label.
void configure(LayoutNode const& node, Label& label) {
    TextStyle style = label.GetTextStyle();
    style.size = node.number("size").value_or(style.size);
    style.color = node.color("color").value_or(style.color);
    // Bold can only be switched on here: a header, bold from its constructor, stays bold whatever
    // weight the file gives.
    style.isBold |= node.is("weight", "bold");
    style.horizontal = node.is("align", "left")     ? HorizontalAlignment::Left
                       : node.is("align", "center") ? HorizontalAlignment::Center
                       : node.is("align", "right")  ? HorizontalAlignment::Right
                                                    : style.horizontal;
    style.vertical = node.is("valign", "top") ? VerticalAlignment::Top : style.vertical;
    label.SetTextStyle(style);
    set(label, &Label::SetText, node.text("text"));
    set(label, &Label::SetBackgroundColor, node.color("background"));
    set(label, &Label::SetCornerRadius, node.number("corner"));
    // Set even without an attribute. The bitmap is then empty, and Label paints its colour
    // instead.
    label.SetBackgroundBitmap(node.bitmap("image"));
}

void configure(LayoutNode const& node, Button& button) {
    // The cast selects the Label overload; without it this function would call itself without end.
    configure(node, static_cast<Label&>(button));
    set(button, &Button::SetActionId, node.number("action"));
    button.SetPressedBackgroundBitmap(node.bitmap("pressedImage"));
}

void configure(LayoutNode const& node, CheckButton& checkButton) {
    configure(node, static_cast<Label&>(checkButton));
    set(checkButton, &CheckButton::SetAccentColor, node.color("accent"));
}

void configure(LayoutNode const& node, EditField& field) {
    // Uses the bounds that add has already set, which is why add sets them before it configures.
    // The text follows once the field is constructed.
    field.Construct(field.GetBounds());
    set(field, &EditField::SetText, node.text("text"));
}

void configure(LayoutNode const& node, ListView& list) {
    set(list, &ListView::SetAccentColor, node.color("accent"));
}

void configure(LayoutNode const&, ColorPicker&) {}

void configure(LayoutNode const& node, Panel& panel) {
    set(panel, &Panel::SetBackgroundColor, node.color("background"));
    set(panel, &Panel::SetCornerRadius, node.number("corner"));
    // The children are added while the panel itself is not yet in its container.
    for (LayoutNode const& child : node.children()) {
        addControl(child, panel);
    }
}

void configure(LayoutNode const& node, Footer& footer) {
    set(footer, &Panel::SetBackgroundColor, node.color("background"));
    // Child lines are read as items whatever kind they state. An item without an action gets id 0,
    // and one without text an empty caption.
    for (LayoutNode const& item : node.children()) {
        footer.AddItem({item.number("action").value_or(0), item.text("text").value_or(""),
                        item.bitmap("image"), item.bitmap("pressedImage")});
    }
}

template <typename ControlClass>
void add(LayoutNode const& node, Container& container) {
    auto control = std::make_unique<ControlClass>();
    control->SetName(node.name());
    set(*control, &Control::SetBounds, node.rectangle("bounds"));
    configure(node, *control);
    container.AddControl(std::move(control));
}

// Kinds are matched exactly, including case. Header and Footer are not in the table, so they are
// accepted only directly below a form; elsewhere they are reported as unknown.
void addControl(LayoutNode const& node, Container& container) {
    constexpr std::pair<std::string_view, void (*)(LayoutNode const&, Container&)> kinds[] = {
        {"Button", add<Button>},
        {"CheckButton", add<CheckButton>},
        {"ColorPicker", add<ColorPicker>},
        {"EditField", add<EditField>},
        {"Label", add<Label>},
        {"ListView", add<ListView>},
        {"Panel", add<Panel>},
        {"ScrollPanel", add<ScrollPanel>},
    };
    for (auto const& [kind, addKind] : kinds) {
        if (node.kind() == kind) {
            return addKind(node, container);
        }
    }
    // The line is dropped together with everything indented below it, since nothing descends into
    // its children.
    node.complain("unknown kind of control \"" + node.kind() + "\"");
}

// Gives nothing when the file cannot be read or its outermost line is of another kind, so that a
// popup's file cannot fill a form.
std::optional<LayoutNode> readLayout(String const& id, std::string const& kind) {
    auto root = LayoutNode::read(hostPath("/Res/forms/" + id + ".form"));
    if (root && root->kind() != kind) {
        root->complain("expected " + kind);
        return std::nullopt;
    }
    return root;
}

} // namespace

result loadFormResource(String const& id, Form& form) {
    auto const root = readLayout(id, "Form");
    // Checked before the form is touched, so a failed load adds no name, colour or control.
    if (!root) {
        return Tizen::Result::InvalidFormat;
    }
    form.SetName(id);
    set(form, &Form::SetBackgroundColor, root->color("background"));
    for (LayoutNode const& node : root->children()) {
        if (node.kind() == "Header") {
            // Creates the bar on first use. A second Header line would configure the same header
            // again, and a second Footer line would add its items to the same footer.
            form.Construct(FormStyle::Header);
            configure(node, *form.GetHeader());
        } else if (node.kind() == "Footer") {
            // Gives the footer its bounds before items are added, because AddItem divides the
            // footer's width among them.
            form.Construct(FormStyle::Footer);
            configure(node, *form.GetFooter());
        } else {
            addControl(node, form);
        }
    }
    return Tizen::Result::Success;
}

result loadFormResource(String const& id, Popup& popup) {
    auto const root = readLayout(id, "Popup");
    if (!root) {
        return Tizen::Result::InvalidFormat;
    }
    popup.SetName(id);
    // Width and height fall back separately to the popup's present size, so a file may give just
    // one of them.
    popup.Construct(Dimension{root->number("width").value_or(popup.GetWidth()),
                              root->number("height").value_or(popup.GetHeight())});
    set(popup, &Popup::SetBackgroundColor, root->color("background"));
    set(popup, &Popup::SetTitleText, root->text("title"));
    for (LayoutNode const& node : root->children()) {
        addControl(node, popup);
    }
    return Tizen::Result::Success;
}

} // namespace platform
