#pragma once

#include "apps/compass/PlatformNames.h"
#include "platform/controls/ListView.h"

namespace compass {

/// The filter's three switches and the list of themes. Leaving with the back key applies the switches at
/// once, and selects the checked theme for the next start.
class Form_settings final : public Form, public IListViewItemProvider, public IFormBackEventListener {
public:
    /// `compassForm` is the form to return to.
    bool Initialize(Form* compassForm);
    /// Lists the folders that hold a style file of their own name.
    void LoadThemes();
    /// Takes over and saves what is checked, as the back key does.
    void Apply();

    result OnInitializing() override;
    void OnFormBackRequested(Form& source) override;

    int GetItemCount() override { return _themeNames.GetCount(); }
    std::unique_ptr<CustomItem> CreateItem(int index, int itemWidth) override;
    bool DeleteItem(int, std::unique_ptr<CustomItem>&, int) override { return false; }

private:
    Form* _compassForm = nullptr;
    ListView* _themeList = nullptr;
    ArrayListT<String> _themeNames;
};

} // namespace compass
