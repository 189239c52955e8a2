/*
 * Shows the compass and keeps it up to date. The timer, or each new sample when interpolation is
 * off, compares the present heading with the one last drawn and asks for a redraw if they would
 * look different; OnDraw is where the drawn heading is taken over. Buttons, menu, footer and back
 * key all end in OnActionPerformed, told apart by action number. Switching the qibla on starts the
 * GPS, whose locations come back through OnNewLocation and give the bearing for the arrow.
 */
#include "apps/compass/CompassForm.h"

#include "apps/compass/Form_settings.h"
#include "apps/compass/Theme.h"
#include "apps/compass/Tools.h"
#include "platform/controls/Footer.h"
#include "platform/controls/Frame.h"
#include "platform/controls/Header.h"
#include "platform/controls/MessageBox.h"
#include "platform/system/SystemTime.h"

#include <cmath>

namespace compass {
namespace {

/// Style files give their buttons these numbers.
enum Action { MenuAction = 102, QiblaAction = 103, SettingsAction = 104, QuitAction = 999 };

constexpr int redrawMilliseconds = 20;
constexpr int themedButtonCount = 4;
constexpr int secondsBetweenLocations = 5;

/// The button that a block of the theme describes; nothing when it has neither text nor icon.
std::optional<FooterItem> themedItem(String const& prefix) {
    String const textId = Theme::GetThemeStringValue(prefix + ".Text");
    bool const hasText = !textId.IsEmpty() && textId != "none";
    auto const icon = Theme::GetThemeBitmapN(prefix + ".NormalIcon");
    if (!hasText && !icon) {
        return std::nullopt;
    }
    auto const pushedIcon = Theme::GetThemeBitmapN(prefix + ".PushedIcon");
    return FooterItem{.actionId = Theme::GetThemeIntValue(prefix + ".ActionId"),
                      .text = hasText ? Tools::GetResourceText(textId, textId) : String(),
                      .normalBackground = icon ? *icon : Bitmap(),
                      .pressedBackground = pushedIcon ? *pushedIcon : Bitmap()};
}

Point themedPoint(String const& prefix) {
    return {Theme::GetThemeIntValue(prefix + ".Left"), Theme::GetThemeIntValue(prefix + ".Top")};
}

/// The middle of the picture's bottom edge.
Point footOf(Bitmap const& pointer) {
    return {pointer.GetWidth() / 2, pointer.GetHeight()};
}

} // namespace

bool CompassForm::Initialize() {
    Construct("IDF_COMPASSFORM");
    return true;
}

double CompassForm::ComputeQibla(double latitude, double longitude) {
    constexpr double radiansPerDegree = 3.1415926 / 180;
    constexpr Tizen::Locations::Coordinates kaaba{21.4225, 39.8261};
    /// What the bearing aims at from afar. The 4 km between the two make whole degrees only nearby.
    constexpr Tizen::Locations::Coordinates roundedKaaba{21.4, 39.8};
    constexpr std::int64_t nearbyMetres = 300'000;

    // Measured to the exact place even when the bearing aims at the rounded one, and needed first
    // to choose between them.
    _distance = Tools::GetDistance(kaaba.longitude, kaaba.latitude, longitude, latitude);
    auto const& target = _distance < nearbyMetres ? kaaba : roundedKaaba;
    double const phi = latitude * radiansPerDegree;
    double const delta = (target.longitude - longitude) * radiansPerDegree;
    // Both parts are the usual great-circle terms divided by the cosine of the target's latitude.
    // That is positive here, so atan2 still finds the right quadrant. From latitude 0 on the
    // target's own meridian, east is 0 and north is tan(21.4), about 0.39, so the bearing is 0.
    double const east = std::sin(delta);
    double const north =
        std::cos(phi) * std::tan(target.latitude * radiansPerDegree) - std::sin(phi) * std::cos(delta);
    return Utility::Math::Round(std::atan2(east, north) / radiansPerDegree);
}

void CompassForm::AddThemedFooterItem(String const& prefix) {
    if (auto const item = themedItem(prefix); item && GetFooter()) {
        GetFooter()->AddItem(*item);
    }
}

void CompassForm::StartGPS() {
    if (!_gps) {
        _gps = std::make_unique<GPSListener>();
        _gps->SetHandler(this);
    }
    GPSListener::GPSUpdateInterval = secondsBetweenLocations;
    GPSListener::UseAGPS = true;
    _gps->StartUpdating();
}

void CompassForm::StopGPS() {
    if (_gps) {
        _gps->StopUpdating();
        _gps.reset();
    }
}

result CompassForm::OnInitializing() {
    if (GetHeader()) {
        GetHeader()->SetTitleText(Tools::GetResourceText("IDS_COMPASS"));
    }
    _compass.Construct();
    _compass.SetListener(this);
    _label = GetControl<Label>("IDC_LABEL1");
    // The pictures are loaded here and nowhere else, so a theme chosen in the settings shows after
    // a restart.
    ApplyTheme();
    if (GetFooter()) {
        GetFooter()->AddActionEventListener(*this);
    }
    _createMenu();
    _timer.Construct(*this);
    _timer.Start(redrawMilliseconds);
    SetFormBackEventListener(this);
    return Result::Success;
}

result CompassForm::OnDraw() {
    // The later comparisons in _isHeadingOutdated are against this value, so it must be the one
    // that is drawn below.
    _heading = _compass.Interpolate(Tizen::System::SystemTime::GetTicks());
    if (auto const canvas = GetCanvasN()) {
        // _drawThemedCompass uses the rose unchecked, so only this test keeps it from a null one.
        if (_rose) {
            _drawThemedCompass(*canvas);
        } else {
            _drawVectorCompass(*canvas);
        }
        if (_isQiblaOn) {
            _drawQiblaText(*canvas);
        }
    }
    if (_label) {
        _label->SetText(Compass::GetHeadingText(_heading, 1));
    }
    return Result::Success;
}

void CompassForm::OnActionPerformed(Control const&, int actionId) {
    switch (actionId) {
    case MenuAction:
        _toggleMenu();
        break;
    case QiblaAction:
        _toggleQibla();
        break;
    case SettingsAction:
        _openSettings();
        break;
    case QuitAction:
        _confirmQuit();
        break;
    }
}

void CompassForm::OnTimerExpired(Runtime::Timer&) {
    if (Compass::UseInterpolation && _isHeadingOutdated()) {
        RequestRedraw();
    }
    // Started again on each expiry, even with interpolation off, so that a change of the setting
    // takes effect without a restart.
    _timer.Start(redrawMilliseconds);
}

void CompassForm::OnNewHeading(double) {
    // AddReading has stored the sample by now, so the comparison sees it. An open quit dialog
    // holds these redraws off.
    if (!Compass::UseInterpolation && !_isDialogShowing && _isHeadingOutdated()) {
        RequestRedraw();
    }
}

void CompassForm::OnNewLocation(Tizen::Locations::Location const& location) {
    auto const [latitude, longitude] = location.GetCoordinates();
    _bearing = ComputeQibla(latitude, longitude);
    // A new bearing moves the arrow though the heading may be unchanged, so the redraw is not left
    // to the comparison.
    RequestRedraw();
}

void CompassForm::OnFormBackRequested(Form& source) {
    AppLog("Exit Button is clicked! \n");
    OnActionPerformed(source, QuitAction);
}

void CompassForm::ApplyTheme() {
    // A rose has letters on it, so each language names its own.
    _rose = Theme::GetThemeBitmapN("Compass.Image" + Tools::GetResourceText("IDS_IDSCOMPASSFILE"));
    _needle = Theme::GetThemeBitmapN("Needle.Image");
    _arrow = Theme::GetThemeBitmapN("Qibla.Image");
    _backdrop = Theme::GetThemeBitmapN("Screen.Background");
    for (int number = 1; number <= themedButtonCount; ++number) {
        if (auto* const button = GetControl<Button>("IDC_BUTTON" + Integer::ToString(number))) {
            ApplyButtonTheme(*button, "Button" + Integer::ToString(number));
        }
    }
}

void CompassForm::ApplyButtonTheme(Button& button, String const& prefix) {
    auto const item = themedItem(prefix);
    // A button the theme leaves out is hidden and gets no listener.
    button.SetShowState(item.has_value());
    if (!item) {
        return;
    }
    Point const position = themedPoint(prefix);
    button.SetBounds({position.x, position.y, Theme::GetThemeIntValue(prefix + ".Width"),
                      Theme::GetThemeIntValue(prefix + ".Height")});
    button.SetText(item->text);
    button.SetNormalBackgroundBitmap(item->normalBackground);
    button.SetPressedBackgroundBitmap(item->pressedBackground);
    button.SetActionId(item->actionId);
    button.AddActionEventListener(*this);
}

bool CompassForm::_isHeadingOutdated() {
    double const heading = _compass.Interpolate(Tizen::System::SystemTime::GetTicks());
    // Lines can move by fractions, so any difference counts. Otherwise the texts are compared,
    // which also catches a new point within one degree: 11.2 and 11.3 both read 11°, but N turns
    // into N NE.
    bool const glides = !_rose && Compass::UseInterpolation;
    return glides ? heading != _heading
                  : Compass::GetHeadingText(heading, 1) != Compass::GetHeadingText(_heading, 1);
}

void CompassForm::_createMenu() {
    constexpr int maxVisibleItems = 6;
    _menu.Construct({50, 50}, ContextMenuStyle::List);
    _menu.AddItem(Tools::GetResourceText("IDS_SETTINGS"), SettingsAction);
    _menu.AddItem(Tools::GetResourceText("IDS_QIBLA"), QiblaAction);
    _menu.AddItem(Tools::GetResourceText("IDS_QUIT"), QuitAction);
    // Hidden to begin with, so that the first _toggleMenu opens it.
    _menu.SetShowState(false);
    _menu.AddActionEventListener(*this);
    _menu.SetMaxVisibleItemsCount(maxVisibleItems);
}

void CompassForm::_drawThemedCompass(Canvas& canvas) const {
    Point const centre = themedPoint("Compass");
    // Cut to whole degrees like the text, so that picture and number change together.
    int const heading = static_cast<int>(_heading);
    if (_backdrop) {
        canvas.DrawBitmap(Point{0, 0}, *_backdrop);
    }
    canvas.DrawBitmap(centre, *_rose, {_rose->GetWidth() / 2, _rose->GetHeight() / 2}, heading);
    if (_needle) {
        canvas.DrawBitmap(themedPoint("Needle"), *_needle, footOf(*_needle), 0);
    }
    if (_arrow && _isQiblaOn && _bearing) {
        // Turned with the rose, less the bearing: at heading 100 and bearing 120 the angle is -20,
        // and facing the qibla it is 0, the same as the needle's.
        canvas.DrawBitmap(centre, *_arrow, footOf(*_arrow), heading - static_cast<int>(*_bearing));
    }
}

void CompassForm::_drawVectorCompass(Canvas& canvas) const {
    constexpr double share = 0.9;
    constexpr int headerAllowance = 60;
    constexpr double radiansPerDegree = 0.0174532925199433;

    auto const [width, height] = GetClientAreaBounds().GetSize();
    int const diameter = static_cast<int>(std::min(width, height) * share);
    // For an area of 480 by 800 the diameter is 432 and the dial's corner lies at 24, 244.
    Rectangle const dial{(width - diameter) / 2, (height - diameter) / 2 + headerAllowance, diameter,
                         diameter};
    Point const centre = dial.GetCenter();
    // Screen angles run clockwise from the right, as y grows downwards. Heading 0 gives 270,
    // straight up; heading 90 gives 180, so north lies to the left.
    double const north = (360 - _heading - 90) * radiansPerDegree;
    auto const towardsNorth = [&](int length) {
        return Point{static_cast<int>(centre.x + std::cos(north) * length),
                     static_cast<int>(centre.y + std::sin(north) * length)};
    };
    int const needleLength = static_cast<int>(diameter / 2 * share);

    canvas.SetForegroundColor(Colors::White);
    canvas.DrawEllipse(dial);
    canvas.DrawLine(centre, towardsNorth(-needleLength));
    canvas.SetForegroundColor(Colors::Red);
    canvas.DrawLine(centre, towardsNorth(needleLength));
}

void CompassForm::_drawQiblaText(Canvas& canvas) const {
    constexpr Point firstLine{0, 630};
    constexpr Point secondLine{0, 660};
    // The bearing, not the distance, tells whether a location has come: _distance keeps its value
    // when the qibla is switched off.
    if (!_bearing) {
        canvas.SetForegroundColor(Colors::Red);
        canvas.DrawText(firstLine, "Please wait ...");
        return;
    }
    canvas.SetForegroundColor(Colors::Green);
    canvas.DrawText(firstLine, "Distance to Mekka:");
    canvas.DrawText(secondLine, Double::ToString(static_cast<double>(_distance) / 1000.0) + " km");
}

void CompassForm::_toggleMenu() {
    constexpr int footerOverlap = 80;
    if (Footer const* const footer = GetFooter()) {
        // Without a footer the menu stays where _createMenu put it.
        _menu.SetAnchorPosition({footer->GetWidth() / 3 * 2, footer->GetPosition().y + footerOverlap});
    }
    _menu.SetShowState(!_menu.GetShowState());
    _menu.Show();
}

void CompassForm::_toggleQibla() {
    _isQiblaOn = !_isQiblaOn;
    if (_isQiblaOn) {
        // Cleared before the start, so an old bearing isn't shown as current and a location that
        // comes at once isn't wiped out.
        _bearing.reset();
        StartGPS();
    } else {
        StopGPS();
    }
    RequestRedraw();
}

void CompassForm::_openSettings() {
    Frame& frame = *UiApp::GetInstance()->GetAppFrame();
    if (!_settingsForm) {
        auto form = std::make_unique<Form_settings>();
        // Initialized once, so the check buttons and the theme list are filled at the first
        // opening only.
        form->Initialize(this);
        // The frame takes the form over; the plain pointer kept here serves to open it again.
        _settingsForm = frame.AddControl(std::move(form));
    }
    frame.SetCurrentForm(*_settingsForm);
    _settingsForm->SetShowState(true);
    _settingsForm->RequestRedraw();
}

void CompassForm::_confirmQuit() {
    AppLog("EXIT Button is clicked!");
    MessageBox box;
    box.Construct("VESK", Tools::GetResourceText("IDS_SURE"), MessageBoxStyle::YesNo);
    // Stays No unless the box reports otherwise, so only a clear Yes ends the app.
    MessageBoxResult answer = MessageBoxResult::No;
    // ShowAndWait returns only after the answer; until then this flag keeps OnNewHeading from
    // asking for redraws.
    _isDialogShowing = true;
    box.ShowAndWait(answer);
    _isDialogShowing = false;
    if (answer == MessageBoxResult::Yes) {
        UiApp::GetInstance()->Terminate();
    }
}

} // namespace compass
