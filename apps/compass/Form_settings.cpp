/*
 * Copies the settings into the controls once in Initialize and back in Apply, which the back key
 * calls. The switches go through one table of pointers to Compass's own flags. Themes go by
 * position: item i of the list is entry i of _themeNames, which this form hands to the list as its
 * item provider.
 */
#include "apps/compass/Form_settings.h"

#include "apps/compass/Compass.h"
#include "apps/compass/VESK.h"
#include "platform/controls/CheckButton.h"
#include "platform/controls/Frame.h"
#include "platform/io/Directory.h"
#include "platform/io/File.h"

namespace compass {
namespace {

constexpr std::pair<char const*, bool*> switches[] = {
    {"IDC_CHECKBUTTON1", &Compass::UseInterpolation},
    {"IDC_CHECKBUTTON2", &Compass::UsePanningDetection},
    {"IDC_CHECKBUTTON3", &Compass::UseNormalization},
};

} // namespace

bool Form_settings::Initialize(Form* compassForm) {
    _compassForm = compassForm;
    Construct("FORM_SETTINGS");
    for (auto const& [name, isOn] : switches) {
        if (auto* const checkButton = GetControl<CheckButton>(name)) {
            checkButton->SetSelected(*isOn);
        }
    }
    _themeList = GetControl<ListView>("IDC_LISTVIEW1");
    if (_themeList) {
        _themeList->SetItemProvider(*this);
        // The names have to be there before UpdateList, as the list takes its items from this
        // form.
        LoadThemes();
        _themeList->UpdateList();
        for (int i = 0; i < GetItemCount(); ++i) {
            // The names are compared, not the pointers; pSelectedTheme must hold one by now.
            _themeList->SetItemChecked(i, *_themeNames.GetAt(i) == *Compass::pSelectedTheme);
        }
    }
    return true;
}

void Form_settings::LoadThemes() {
    String const themesFolder = "/Home/Themes/";
    // Emptied first, so a second call adds no duplicates and a folder that won't open leaves the
    // list empty.
    _themeNames.RemoveAll();
    Tizen::Io::Directory folder;
    if (result const opened = folder.Construct(themesFolder); IsFailed(opened)) {
        AppLog("%s", Tizen::GetErrorMessage(opened));
        return;
    }
    for (auto const& [name, isFolder] : folder.GetEntries()) {
        if (isFolder && Tizen::Io::File::IsFileExist(themesFolder + name + "/" + name + ".css")) {
            _themeNames.Add(name);
        }
    }
}

result Form_settings::OnInitializing() {
    SetFormBackEventListener(this);
    return Result::Success;
}

void Form_settings::Apply() {
    for (auto const& [name, isOn] : switches) {
        if (auto const* const checkButton = GetControl<CheckButton>(name)) {
            *isOn = checkButton->IsSelected();
        }
    }
    // The first checked item wins. With none checked, the theme selected before stays, and the
    // switches are saved all the same.
    for (int i = 0; _themeList && i < GetItemCount(); ++i) {
        if (_themeList->IsItemChecked(i)) {
            Compass::pSelectedTheme = std::make_unique<String>(*_themeNames.GetAt(i));
            break;
        }
    }
    VESK::SaveSettings();
}

void Form_settings::OnFormBackRequested(Form&) {
    Apply();
    if (_compassForm) {
        UiApp::GetInstance()->GetAppFrame()->SetCurrentForm(*_compassForm);
        // Only hidden, not destroyed, since the compass form keeps a pointer to open it again.
        SetShowState(false);
        _compassForm->RequestRedraw();
    }
}

std::unique_ptr<CustomItem> Form_settings::CreateItem(int index, int itemWidth) {
    constexpr int height = 45;
    constexpr int indent = 20;
    // The indent comes off the width as well, so the text in a 480 wide row gets 460 and ends at
    // its edge.
    CustomItem::TextElement const name{.id = 1,
                                       .bounds = {indent, 0, itemWidth - indent, height},
                                       .text = *_themeNames.GetAt(index),
                                       .textSize = 28,
                                       .normalColor = Colors::White,
                                       .pressedColor = Colors::White,
                                       .slides = true};
    return std::make_unique<CustomItem>(CustomItem{{itemWidth, height}, ListAnnexStyle::Radio, {name}});
}

} // namespace compass
