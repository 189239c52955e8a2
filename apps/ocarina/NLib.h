#pragma once

#include "apps/ocarina/PlatformNames.h"

#include <utility>

namespace Tizen::Io {
class Registry;
}

namespace ocarina {

/// The live settings that the screens share, the settings file, and small services. UI thread only.
class NLib {
public:
    // The live settings. The main form loads and saves them.
    static inline Color __colorForeground;
    static inline Color __colorBackground;
    static inline bool __isAutoPlay = false;

    // The settings file; without a path, info.ini in the data folder. Every call opens it anew and answers
    // whether it could read or write the value. A failed read gives the default.

    static bool SetRegString(String const& path, String const& section, String const& key,
                             String const& value);
    static bool SetRegString(String const& section, String const& key, String const& value);
    static bool GetRegString(String const& path, String const& section, String const& key, String& value,
                             String const& defaultValue);
    static bool GetRegString(String const& section, String const& key, String& value,
                             String const& defaultValue);
    static bool SetRegInt(String const& path, String const& section, String const& key, int value);
    static bool SetRegInt(String const& section, String const& key, int value);
    /// A stored text that is no number leaves `value` alone.
    static bool GetRegInt(String const& path, String const& section, String const& key, int& value,
                          int defaultValue);
    static bool GetRegInt(String const& section, String const& key, int& value, int defaultValue);
    static bool SetRegColor(String const& path, String const& section, String const& key, Color color);
    static bool SetRegColor(String const& section, String const& key, Color color);
    /// A component that is missing or is no number becomes 255.
    static bool GetRegColor(String const& section, String const& key, Color& color, Color defaultColor);

    static void InitRegFilePath();
    static bool EnsureSection(Tizen::Io::Registry& registry, String const& section);
    static ArrayListT<String> Split(String const& text, String const& separator);
    static ArrayListT<int> ParseColor(String const& text, String const& separator);

    // The screen, and scaling from the size that something was designed for. Whole results are truncated.

    static void InitScreenMetrics();
    static Dimension GetScreenSize() { return __dmScreen; }
    static int GetFontSizeNormal() { return __fontSizeNormal; }

    static float ScaleX(float length, float designWidth);
    static float ScaleY(float length, float designHeight);
    static float ScaleX480(float length) { return ScaleX(length, 480); }
    static float ScaleX720(float length) { return ScaleX(length, 720); }
    static float ScaleY800(float length) { return ScaleY(length, 800); }
    static float ScaleY1280(float length) { return ScaleY(length, 1280); }
    static double ScaleX480(double length) { return length / 480 * __dmScreen.width; }
    static double ScaleY800(double length) { return length / 800 * __dmScreen.height; }
    static Rectangle ScaleRect(Rectangle const& rectangle, float designWidth, float designHeight);
    static Rectangle ScaleRect480x800(Rectangle const& rectangle) { return ScaleRect(rectangle, 480, 800); }
    static Rectangle ScaleRect720x1280(Rectangle const& rectangle) { return ScaleRect(rectangle, 720, 1280); }
    static Point ScalePoint480x800(Point point);
    static Dimension ScaleDimension480x800(Dimension size);

    /// The control's bounds, grown on every side by `ratio` times its height. `control` may be null.
    static Rectangle GetInflatedBounds(Control const* control, float ratio);
    static Rectangle Inflate(Rectangle const& rectangle, int amount) {
        return rectangle.Inflated(amount, amount);
    }
    static float GetDistance(Point a, Point b);
    static void AnimateMove(Control& control, Point from, Point to, int milliseconds);

    // Resources. A bitmap that cannot be had is null.

    static std::unique_ptr<Bitmap> LoadBitmap(String const& fileName);
    static std::unique_ptr<Bitmap> DecodeBitmap(String const& fileName);
    /// Takes the nearest pixels.
    static std::unique_ptr<Bitmap> ResizeBitmap(Bitmap& source, Dimension size);
    static result GetResourceString(String const& id, String& text);

    // Each ends an object, if there is one, and leaves the pointer null.

    template <typename ObjectClass>
    static void SafeDelete(ObjectClass*& object) {
        delete std::exchange(object, nullptr);
    }
    template <typename ControlClass>
    static void SafeDestroy(ControlClass*& control) {
        if (control) {
            std::exchange(control, nullptr)->Destroy();
        }
    }
    static void SafeDeleteList(ArrayList*& list) { SafeDelete(list); }
    static void SafeDeletePlayer(std::unique_ptr<Player>& player);

    /// Stops and closes the player, as far as its state calls for it.
    static void ReleaseClip(Player& player);
    static void Terminate();

    // The phone's settings; false or 0 when the platform does not answer.

    static bool GetSettingBool(String const& key);
    static int GetSettingInt(String const& key);
    static bool IsGpsEnabled();
    static bool IsSilentMode();
    static int GetMediaVolume();
    static int GetSystemVolume();
    static int GetNotificationVolume();
    static int GetRingtoneVolume();
    /// The ringtone volume on the player's scale.
    static int GetPlayerVolume();

    // Time, chance and notes.

    static long long GetTicks();
    static void InitRandom();
    /// From `min` up to but not including `max`; `min` when they are equal.
    static int Random(int max, int min);
    /// Empty outside 0 (C) to 11 (B).
    static String GetNoteName(int semitone);
    /// Sets the frequency of A4.
    static void SetBasePitchHertz(float hertz) { __basePitchHertz = hertz; }
    /// In equal temperament.
    static float NoteFrequency(int octave, int semitone);

private:
    static String const& _defaultPath();

    static inline Dimension __dmScreen;
    static inline int __fontSizeNormal = 0;
    static inline String __strRegFilePath;
    static inline long long __tickTime = 0;
    static inline float __basePitchHertz = 0;
};

} // namespace ocarina
