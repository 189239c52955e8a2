/*
 * Fills a parameter record from the variables of one setup item. `SetupReader` fetches the values,
 * with defaults for the optional ones, and remembers whether an obligatory one was missing.
 * `readSetup` reads everything first and judges afterwards, so that a single run logs all the
 * gaps. `vectorSpline` then decides the outcome: it is set only when nothing was missing and the
 * life curves could be merged, and while it is null the loaded curves are freed again.
 */
#include "gsf2/ExporterItem.h"
#include "ovs/Log.h"
#include "part/AnimDirectionalParams.h"
#include "part/TimeController.h"

// The half of `AnimDirectionalParams` that reads setup files.
namespace part {
namespace {

/// Reads the variables of an item, and reports every obligatory one that is missing.
class SetupReader {
public:
    // Keeps only a reference, so the item must outlive the reader.
    explicit SetupReader(gsf2::EXPORTER_ITEM const& item) : _item(item) {}

    void require(char const* key, float& value) { _expect(_item.GetFloat(key, &value), key); }
    void requireColor(char const* key, gfx::Argb& value) { _expect(_item.GetARGB(key, &value), key); }
    bool isComplete() const { return _isComplete; }

    bool flag(char const* key) const {
        bool value = false;
        _item.GetBool(key, &value);
        return value;
    }

    // `value` is both default and target: for an absent key the caller's own number comes back,
    // which relies on the getter leaving it alone.
    float floatOr(char const* key, float value) const {
        _item.GetFloat(key, &value);
        return value;
    }

    int32_t intOr(char const* key, int32_t value) const {
        _item.GetInt(key, &value);
        return value;
    }

    /// Empty when there is none.
    char const* text(char const* key) const {
        char const* value = nullptr;
        _item.GetText(key, &value);
        return value ? value : "";
    }

private:
    // Reading goes on after a failure, so `isComplete` gives the verdict only once the last
    // `require` has run.
    void _expect(bool isFound, char const* key) {
        if (!isFound) {
            _isComplete = false;
            OVS_LOG_ERROR("AnimDirectionalParams")
                << "Section in \"" << _item.GetFolder() << "\" is missing obligatory parameter: " << key;
        }
    }

    gsf2::EXPORTER_ITEM const& _item;
    bool _isComplete = true;
};

void readSettings(SetupReader& setup, AnimDirectionalSettings& out) {
    out.moveParticles = setup.flag("moveParticles");
    out.scaleParticles = setup.flag("scaleParticles");
    out.speedInheritCoeff = setup.floatOr("speedInheritCoeff", 0);
    setup.require("scaleMin", out.scaleMin);
    setup.require("scaleMax", out.scaleMax);
    setup.require("speed", out.speed);
    setup.require("speedDisp", out.speedDisp);
    setup.require("intensity", out.intensity);
    out.maxParticlesCount = setup.intOr("maxParticlesCount", 0);

    setup.requireColor("color", out.color);
    setup.require("distNear", out.distNear);
    setup.require("distFar", out.distFar);
    setup.require("timeLife", out.timeLife);
    setup.require("width", out.width);
    setup.require("height", out.height);
    setup.require("timeLifeDisp", out.timeLifeDisp);
    setup.require("spread", out.spread);
    setup.require("spreadFrom", out.spreadFrom);
    setup.require("gravity", out.gravity);
    setup.require("twistSpeed", out.twistSpeed);

    out.twistSpeedDisp = setup.floatOr("twistSpeedDisp", 0);
    out.isTwistDirRand = setup.flag("isTwistDirRand");
    out.orientOnSpeed = setup.flag("orientOnSpeed");
    out.sDivisions = setup.intOr("sDivisions", 1);
    out.tDivisions = setup.intOr("tDivisions", 1);
    out.frameChangeRate = setup.floatOr("frameChangeRate", 1);
    out.useFixedTime = setup.flag("useFixedTime");
    // The -1 lies below the particle system's shortest time, so `useFixedTime` without a
    // `fixedTime` falls back to the real `dt`.
    out.fixedTime = setup.floatOr("fixedTime", -1);
}

} // namespace

bool AnimDirectionalParams::readSetup(gsf2::EXPORTER_ITEM const& item, SplineLoader loadSpline,
                                      bool keepTimelineSplines) {
    SetupReader setup(item);
    readSettings(setup, *this);
    // Pointers already in these fields are overwritten without being freed, hence the need for an
    // empty record.
    for (Curve const& curve : curves) {
        this->*curve.field = loadSpline(item, curve.key);
    }
    setup.require("splinePeriod", splinePeriod);
    isAdditive = setup.flag("isAdditive");
    isZIgnored = setup.flag("isZIgnored");
    zOffset = setup.floatOr("zOffset", 0);
    playType = TimeController::playTypeFromName(setup.text("startAnimationStateName"));
    // In this order of arguments, NaN gives the limit.
    playFrom = std::max(0.0f, setup.floatOr("playFrom", 0));
    playTo = std::min(1.0f, setup.floatOr("playTo", 1));

    // An incomplete record skips the merge, and `vectorSpline` is then still the null of the empty
    // record.
    if (setup.isComplete()) {
        vectorSpline = AnimDirectionalVectorSpline::merge(lifeCurves()).release();
        if (!vectorSpline) {
            OVS_LOG_ERROR("AnimDirectionalParamsExporter") << "Can't create vector spline";
        }
    }
    if (!vectorSpline) {
        _releaseCurves(0);
        return false;
    }
    // The samples of the six life curves now sit in `vectorSpline`. The two timeline curves stay
    // in either case, as the running system reads them.
    if (!keepTimelineSplines) {
        _releaseCurves(firstLifeCurve);
    }
    return true;
}

} // namespace part
