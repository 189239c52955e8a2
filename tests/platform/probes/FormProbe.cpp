// A form with every control, from the layouts that the test installs. It reports each callback.

#include "platform/app/App.h"
#include "platform/base/Log.h"
#include "platform/controls/Button.h"
#include "platform/controls/CheckButton.h"
#include "platform/controls/ColorPicker.h"
#include "platform/controls/ContextMenu.h"
#include "platform/controls/EditField.h"
#include "platform/controls/Footer.h"
#include "platform/controls/Frame.h"
#include "platform/controls/ListView.h"
#include "platform/controls/MessageBox.h"
#include "platform/controls/Popup.h"
#include "platform/host/Environment.h"
#include "platform/ui/ControlAnimator.h"
#include "platform/ui/Touch.h"

// The tag puts "probe: " before each line, which is what reportsOf looks for.
#define REPORT(...) platform::log("probe", __VA_ARGS__)

namespace {

using namespace Tizen;
using namespace Tizen::Graphics;
using namespace Tizen::Ui;
using namespace Tizen::Ui::Controls;

// The layouts use these numbers: 10 is the footer's Menu, 12 the popup's Close and 14 the button
// Slide. 11 and 13 belong to the context menu. A new entry in the middle would shift the later
// ones away from the layouts.
enum Action { OpenMenu = 10, OpenPopup, ClosePopup, Ask, Slide };

// The form listens to its own controls and is registered with them once, in OnInitializing. Most
// controls are looked up by name without a check, so a name changed in Main.form has to change
// here too.
class ProbeForm final : public Form,
                        IActionEventListener,
                        ITouchEventListener,
                        ITextEventListener,
                        IKeypadEventListener,
                        IColorChangeEventListener,
                        IListViewItemProvider,
                        IFormBackEventListener {
    result OnInitializing() override {
        SetFormBackEventListener(this);
        _menu.Construct({360, 1180}, ContextMenuStyle::List);
        _menu.AddItem("Popup", OpenPopup);
        _menu.AddItem("Ask", Ask);
        _menu.AddActionEventListener(*this);
        // A layout without a footer fails here, before the pointer is used.
        if (!GetFooter()) {
            return Result::Failure;
        }
        GetFooter()->AddActionEventListener(*this);
        // The search has to go into nested containers, because Upper and Lower lie inside
        // Scroller.
        for (char const* name : {"Plain", "Slide", "Upper", "Lower", "Switch"}) {
            GetControl<ButtonBase>(name, true)->AddActionEventListener(*this);
        }
        // Switch has no action in the layout. 2 and 3 are not used there, so its reports cannot be
        // mistaken for those of a button.
        GetControl<CheckButton>("Switch")->SetActionId(2, 3, -1);
        GetControl<EditField>("Edit")->AddTextEventListener(*this);
        GetControl<EditField>("Edit")->AddKeypadEventListener(*this);
        GetControl<ColorPicker>("Picker")->AddColorChangeEventListener(*this);
        GetControl<ListView>("List")->SetItemProvider(*this);
        // The list takes its items from the provider, so the provider has to be set first.
        GetControl<ListView>("List")->UpdateList();
        // A label covers this panel completely, both being 150 by 200, so touches are reported
        // only if the label lets them through.
        GetControl("OneFinger")->AddTouchEventListener(*this);
        GetControl("ManyFingers")->AddTouchEventListener(*this);
        // Both panels report to the same listener; this is what allows a second finger on
        // ManyFingers.
        Touch().SetMultipointEnabled(*GetControl("ManyFingers"), true);
        return Result::Success;
    }

    result OnTerminating() override {
        auto const* list = GetControl<ListView>("List");
        // Checking an item causes no report of its own, so the state is read at the end. Without a
        // list the loop does not run.
        for (int i = 0; list && i < list->GetItemCount(); ++i) {
            if (list->IsItemChecked(i)) {
                REPORT("item %d is checked", i);
            }
        }
        return Result::Success;
    }

    /// A bar of blue and, at its tip, green: stretched, turned a quarter about its foot, and under half-clear
    /// white.
    result OnDraw() override {
        Bitmap bar;
        bar.Construct({10, 60});
        std::ranges::fill(bar.Lock(), 0xFF0000FF);
        // The pixels lie row by row, so the first 10 * 20 of the 600 are the top 20 rows. They
        // become the green tip, and 40 rows stay blue.
        std::ranges::fill(bar.Lock().first(10 * 20), 0xFF00FF00);
        bar.Unlock();
        auto const canvas = GetCanvasN();
        // Four times as wide and twice as high: the tip takes up 40 rows, from 1000 to 1040.
        canvas->DrawBitmap(Rectangle{20, 1000, 40, 120}, bar);
        // {5, 60} is counted in the bitmap's own pixels: the middle of its lower edge, the foot
        // about which it turns.
        canvas->DrawBitmap({200, 1050}, bar, {5, 60}, 90);
        // Covers the last 20 rows of the stretched bar, 1100 to 1120. An alpha of 128 over blue
        // gives about 128, 128, 255.
        canvas->FillRectangle({255, 255, 255, 128}, {20, 1100, 40, 20});
        canvas->SetForegroundColor(Colors::Red);
        canvas->DrawText({300, 1040}, L"Äb ✓");
        return Result::Success;
    }

    void OnActionPerformed(Control const&, int actionId) override {
        // Reported before the action is carried out, so "action 13" comes ahead of the answer to
        // the box.
        REPORT("action %d", actionId);
        if (actionId == OpenMenu) {
            _menu.SetShowState(true);
        } else if (actionId == OpenPopup) {
            _popup = new Popup;
            _popup->Construct("Popup");
            _popup->GetControl<Button>("Close")->AddActionEventListener(*this);
            _popup->SetShowState(true);
        } else if (actionId == ClosePopup) {
            // This runs inside the callback of Close, a button of the very popup that is
            // destroyed.
            _popup->Destroy();
            SendUserEvent(7, nullptr);
            // The order of this line and "user event 7" tells whether the event is delivered later
            // or from within SendUserEvent.
            REPORT("user event sent");
        } else if (actionId == Ask) {
            MessageBox box;
            box.Construct("Question", "Is this box readable?", MessageBoxStyle::YesNo);
            MessageBoxResult answer{};
            // Blocks this callback until the box is answered, so the box can live on the stack.
            box.ShowAndWait(answer);
            REPORT("answer %d", static_cast<int>(answer));
        } else if (actionId == Slide) {
            // Starts where the layout puts the button, at 260, 20, so it does not jump, and moves
            // it 240 to the right.
            GetControl("Slide")->GetControlAnimator()->StartUserAnimation(
                Animations::AnimationTarget::Position, {{260, 20}, {500, 20}, 100});
        }
    }

    void OnUserEventReceivedN(int id, std::unique_ptr<Base::Collection::ArrayList>) override {
        REPORT("user event %d", id);
    }

    void OnTouchPressed(Control const&, Point const& at, TouchEventInfo const& info) override {
        // The position is relative to the control: 560, 640 in the client area is reported as 10
        // 10 by a panel at 550, 630.
        REPORT("pressed %u at %d %d", info.GetPointId(), at.x, at.y);
    }

    void OnTouchReleased(Control const&, Point const& at, TouchEventInfo const& info) override {
        REPORT("released %u at %d %d", info.GetPointId(), at.x, at.y);
    }

    void OnTextValueChanged(Control const& source) override {
        // The cast holds because Edit is the only control whose text events come here.
        REPORT("text %s", static_cast<EditField const&>(source).GetText().ToUtf8().c_str());
    }

    void OnKeypadOpened(Control&) override { REPORT("keypad opened"); }
    void OnKeypadActionPerformed(Control&, KeypadAction) override { REPORT("keypad action"); }
    void OnFormBackRequested(Form&) override { REPORT("back"); }

    void OnColorChanged(Control const&, Color const& color) override {
        REPORT("color %d %d %d", color.red, color.green, color.blue);
    }

    // Six rows of 70 make 420, more than the list's height of 280, so there is something to
    // scroll.
    int GetItemCount() override { return 6; }
    bool DeleteItem(int, std::unique_ptr<CustomItem>&, int) override { return false; }

    std::unique_ptr<CustomItem> CreateItem(int index, int width) override {
        CustomItem::TextElement const text{1,  {20, 0, width, 70}, "Item " + std::to_string(index),
                                           28, Colors::White,      Colors::White};
        return std::make_unique<CustomItem>(CustomItem{{width, 70}, ListAnnexStyle::Radio, {text}});
    }

    ContextMenu _menu;
    // Set by OpenPopup and valid until ClosePopup destroys the popup.
    Popup* _popup = nullptr;
};

class ProbeApp final : public App::UiApp {
    bool OnAppInitialized() override {
        auto frame = std::make_unique<Frame>();
        frame->Construct();
        auto form = std::make_unique<ProbeForm>();
        form->Construct("Main");
        // The move leaves form empty, so the current form is set through what AddControl returns.
        // The frame itself is handed over last, for the same reason.
        frame->SetCurrentForm(*frame->AddControl(std::move(form)));
        AddFrame(std::move(frame));
        return true;
    }

    void OnForeground() override { REPORT("foreground"); }
    void OnBackground() override { REPORT("background"); }

    bool OnAppTerminating(Tizen::App::AppRegistry& registry, bool) override {
        REPORT("terminating");
        // Nothing is saved here. A window test finds the entry in the file after the program has
        // ended, so it has to be written after this call.
        registry.Add("Ended", "yes");
        return true;
    }
};

} // namespace

int OspMain(int, char**) {
    // Has to come before Execute, which creates the form. The layouts count on a width of 720:
    // their widest controls end at 700.
    platform::environment::usePortraitScreen(720);
    // The result becomes the exit code, which the window tests compare with 0.
    return static_cast<int>(App::UiApp::Execute([]() -> App::UiApp* { return new ProbeApp; }, nullptr));
}
