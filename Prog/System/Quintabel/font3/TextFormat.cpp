#include "font3/TextFormat.h"

namespace font3 {

float TabStops::findStop(float position, float wordSpace) const {
    float stop = 0;
    float passStart;
    do {
        passStart = stop;
        for (float const distance : stops) {
            stop += distance * wordSpace;
            if (stop >= position) {
                return stop;
            }
        }
    } while (repeat && stop > passStart);
    return position;
}

} // namespace font3
