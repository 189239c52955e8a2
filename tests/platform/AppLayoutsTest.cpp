// The two apps' forms and popups, on the lowest screen that they promise to fit.

#include "platform/controls/LayoutNode.h"
#include "tests/support/BuildPaths.h"

#include <gtest/gtest.h>

#include <filesystem>

using platform::LayoutNode;
using Tizen::Graphics::Dimension;

namespace {

/// What is left between the header and the footer, in the units of a layout of that width.
Dimension clientArea(LayoutNode const& form, int width) {
    // The lowest screen has 800 rows for 480 columns, so a width of 720 gives 1200. A header or
    // footer takes 96 of 720 columns' worth, or 64 at a width of 480. With both, 1008 rows are
    // left of 1200.
    int height = width * 800 / 480;
    for (LayoutNode const& child : form.children()) {
        height -= child.kind() == "Header" || child.kind() == "Footer" ? width * 96 / 720 : 0;
    }
    return {width, height};
}

// Bounds are relative to the container, so each level is compared with the size of its own parent
// and not with the screen.
void expectWhole(LayoutNode const& container, Dimension size) {
    for (LayoutNode const& child : container.children()) {
        auto const bounds = child.rectangle("bounds");
        // A child without bounds is passed over together with everything inside it.
        if (!bounds) {
            continue;
        }
        if (bounds->x < 0 || bounds->y < 0 || bounds->x + bounds->width > size.width ||
            bounds->y + bounds->height > size.height) {
            ADD_FAILURE() << child.kind() << " " << child.name() << " is cropped";
        }
        expectWhole(child, bounds->GetSize());
    }
}

} // namespace

TEST(AppLayouts, AreWholeOnTheLowestScreen) {
    for (auto const& [app, width] : {std::pair{"ocarina", 720}, {"compass", 480}}) {
        auto const folder = std::filesystem::path(support::sourceDir) / "apps" / app / "package/res/forms";
        for (auto const& file : std::filesystem::directory_iterator(folder)) {
            SCOPED_TRACE(file.path());
            auto const layout = LayoutNode::read(file.path());
            ASSERT_TRUE(layout);
            Dimension const screen = clientArea(*layout, width);
            // A layout that states no size of its own fills the client area; one that does, such
            // as a small popup, has to fit into it.
            Dimension const size{layout->number("width").value_or(screen.width),
                                 layout->number("height").value_or(screen.height)};
            EXPECT_TRUE(size.width <= screen.width && size.height <= screen.height);
            expectWhole(*layout, size);
        }
    }
}
