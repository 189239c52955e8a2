/*
 * Turns the output of a probe program into a list of reports that a test can compare as a whole.
 * FormProbe writes its string table and both layouts below the program's root while it is
 * constructed, so they are in place before a test calls start. The names and action numbers in the
 * layouts are the ones that the code of the form probe looks up, so both have to change together.
 */
#pragma once

#include "tests/support/program/Program.h"

#include <sstream>

/// What a probe has reported, line by line.
inline std::vector<std::string> reportsOf(support::Program const& probe) {
    constexpr std::string_view tag = "probe: ";
    std::vector<std::string> reports;
    std::istringstream output(probe.output());
    for (std::string line; std::getline(output, line);) {
        // "probe: action 1" becomes "action 1". Lines with another beginning are dropped, so other
        // output cannot disturb a comparison.
        if (line.starts_with(tag)) {
            reports.push_back(line.substr(tag.size()));
        }
    }
    return reports;
}

/// The form probe with its resources. The client area starts 96 pixels down.
struct FormProbe : support::Program {
    FormProbe() : Program("tests/form_probe") {
        root().write("res/strings.ini", "[Strings]\nIDS_TITLE = Every control\n");
        root().write("res/forms/Main.form", R"(
Form background=#202020
    Header text=@IDS_TITLE background=#404040
    Button Plain bounds=20,20,200,80 action=1 text="Plain one" background=#C80000
    Button Slide bounds=260,20,200,80 action=14 text=Slide background=#0000C8
    CheckButton Switch bounds=20,120,680,80 text=Switch accent=#00C800
    EditField Edit bounds=20,220,680,70
    ColorPicker Picker bounds=20,310,340,300
    ListView List bounds=380,310,320,280 accent=#FF00FF
    ScrollPanel Scroller bounds=20,630,340,200 background=#303060
        Button Upper bounds=20,20,300,100 action=4 text=Upper
        Button Lower bounds=20,300,300,100 action=5 text=Lower background=#C8C800
    Panel OneFinger bounds=380,630,150,200 background=#006060
        Label bounds=0,0,150,200 text="Lets touches through" size=24 align=center
    Panel ManyFingers bounds=550,630,150,200 background=#606000
    Footer
        Item action=10 text=Menu
)");
        root().write("res/forms/Popup.form", R"(
Popup width=500 height=300 title="A popup" background=#008040
    Button Close bounds=150,100,200,80 action=12 text=Close
)");
    }
};
