/*
 * Draws the built-in font from pen strokes instead of stored pictures. For one pixel,
 * `strokeGlyphCoverage` walks the character's stroke text, turns neighbouring points into pixel
 * positions, and keeps the distance to the nearest segment. That distance, set against the pen's
 * radius, becomes the coverage. Nothing is kept between calls.
 */
#include "font3/StrokeGlyphs.h"

#include <algorithm>
#include <cmath>
#include <string_view>

namespace font3 {
namespace {

// A glyph is a few pen strokes, separated by blanks. Each point of a stroke is two digits: its column, 0 to
// 4, and its row, where 0 is the top of the capitals, 3 that of the small letters and 8 the baseline.
// clang-format off
constexpr std::string_view strokes[] = {
    /*   */ "",                                     /* ! */ "2025 2828",
    /* " */ "1012 3032",                            /* # */ "1117 3137 0343 0545",
    /* $ */ "41110203143445463707 2028",            /* % */ "0001 4107 4748",
    /* & */ "4812112031320507182845",               /* ' */ "2022",
    /* ( */ "30121638",                             /* ) */ "10323618",
    /* * */ "2226 0345 0543",                       /* + */ "2226 0444",
    /* , */ "272819",                               /* - */ "0545",
    /* . */ "2728",                                 /* / */ "4008",
    /* 0 */ "103041473818070110 2325",              /* 1 */ "022028 0848",
    /* 2 */ "0110304143070848",                     /* 3 */ "0110304143344547381807 1434",
    /* 4 */ "38300646",                             /* 5 */ "40000413334447381807",
    /* 6 */ "30100107183847453404",                 /* 7 */ "00404118",
    /* 8 */ "14030110304143341405071838474534",     /* 9 */ "18384741301001031444",
    /* : */ "2324 2728",                            /* ; */ "2324 272819",
    /* < */ "420447",                               /* = */ "0343 0646",
    /* > */ "024407",                               /* ? */ "01103041422425 2828",
    /* @ */ "3818070110304145252343",               /* A */ "0802204248 0545",
    /* B */ "040030414334 04344547380804",          /* C */ "4130100107183847",
    /* D */ "00204246280800",                       /* E */ "40000848 0434",
    /* F */ "400008 0434",                          /* G */ "41301001071838474424",
    /* H */ "0008 4048 0444",                       /* I */ "1030 2028 1838",
    /* J */ "20404738180706",                       /* K */ "0008 401448 0414",
    /* L */ "000848",                               /* M */ "0800244048",
    /* N */ "08004840",                             /* O */ "103041473818070110",
    /* P */ "08003041443505",                       /* Q */ "103041473818070110 2649",
    /* R */ "08003041433404 2448",                  /* S */ "413010010314344547381807",
    /* T */ "0040 2028",                            /* U */ "000718384740",
    /* V */ "002840",                               /* W */ "0008244840",
    /* X */ "0048 4008",                            /* Y */ "002440 2428",
    /* Z */ "00400848",                             /* [ */ "30101838",
    /* \ */ "0048",                                 /* ] */ "10303818",
    /* ^ */ "032043",                               /* _ */ "0949",
    /* ` */ "1022",                                 /* a */ "133344481807061545",
    /* b */ "00083847443303",                       /* c */ "431304071848",
    /* d */ "40481807041343",                       /* e */ "064644331304071848",
    /* f */ "40201118 0333",                        /* g */ "461605041343483909",
    /* h */ "0008 03334448",                        /* i */ "132328 1838 2020",
    /* j */ "2333382909 3030",                      /* k */ "0008 431548 0515",
    /* l */ "1020273848",                           /* m */ "0803334448 2328",
    /* n */ "0803334448",                           /* o */ "133344473818070413",
    /* p */ "09033344463707",                       /* q */ "49431304061747",
    /* r */ "0308 05233344",                        /* s */ "4313041536473808",
    /* t */ "11172848 0333",                        /* u */ "0307184843",
    /* v */ "032843",                               /* w */ "0318253843",
    /* x */ "0348 4308",                            /* y */ "03051646 43483909",
    /* z */ "03430848",                             /* { */ "30212314252738",
    /* | */ "2029",                                 /* } */ "10212334252718",
    /* ~ */ "05143544",
};
// clang-format on
static_assert(std::size(strokes) == '~' - ' ' + 1);

// In pixels, so a stroke is 1.7 pixels thick. The radius also carries the ink beyond the points:
// the baseline row has its centre at 25 and its ink ends at 25.85.
constexpr float penRadius = 0.85f;

struct Point {
    float x, y;
};

// Uses the first two characters and ignores the rest, so a caller may pass all that remains of a
// stroke text. Columns are 1.75 pixels apart and rows 2: "00" becomes (2.5, 9) and "48" becomes
// (9.5, 25). The offsets leave a margin around the drawing for the pen's radius.
Point toPixels(std::string_view digits) {
    return {2.5f + 1.75f * static_cast<float>(digits[0] - '0'), 9 + 2 * static_cast<float>(digits[1] - '0')};
}

// Projects the point onto the line through both ends, then measures to the nearest place that lies
// between them.
float distanceToSegment(Point point, Point from, Point to) {
    Point const along{to.x - from.x, to.y - from.y};
    Point const offset{point.x - from.x, point.y - from.y};
    float const squaredLength = along.x * along.x + along.y * along.y;
    // A dot is a segment whose ends are the same, such as "2828". Its length is 0, and the
    // division would give NaN, so the distance is taken from its one point.
    float const part = squaredLength > 0 ? (offset.x * along.x + offset.y * along.y) / squaredLength : 0;
    // Keeps the stroke from running on past its ends. From (2.5, 9) to (9.5, 9), the point (11.5,
    // 9) has a part of about 1.29; held to 1, it is 2 pixels away, where the endless line would
    // give 0. This also rounds the stroke's ends.
    float const nearest = std::clamp(part, 0.0f, 1.0f);
    float const dx = offset.x - nearest * along.x;
    float const dy = offset.y - nearest * along.y;
    return std::sqrt(dx * dx + dy * dy);
}

} // namespace

// `character` must lie between the blank and '~', because it indexes the table unchecked. As an
// example, '-' is one segment at height 19 from 2.5 to 9.5. Pixel (5, 18) has its centre 0.5 away
// and gets 0.85, as does (5, 19) below it, while (5, 17) is 1.5 away and gets 0.
float strokeGlyphCoverage(char character, int x, int y) {
    constexpr size_t pointSize = 2;
    // Distances are measured from the middle of the pixel, not from its corner.
    Point const center{static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f};
    // Stays infinite for the blank, which has no strokes, and the final clamp turns that into 0.
    float distance = INFINITY;
    // A segment needs two points, so the walk ends when fewer than four characters remain. "2025
    // 2828" gives the segment 20 to 25, skips the blank, and gives the dot at 28.
    for (std::string_view rest = strokes[character - ' ']; rest.size() >= 2 * pointSize;) {
        std::string_view const next = rest.substr(pointSize);
        if (next.front() == ' ') {
            // The point before a blank ends its stroke, so it is skipped together with the blank
            // and isn't joined to the next stroke.
            rest = next.substr(1);
        } else {
            // Only the nearest segment counts, so places where strokes cross or join don't get
            // darker.
            distance = std::min(distance, distanceToSegment(center, toPixels(rest), toPixels(next)));
            // The end of this segment is the start of the next one.
            rest = next;
        }
    }
    // Fades over one pixel around the pen's edge: full up to a distance of 0.35, half at 0.85, and
    // nothing from 1.35 on.
    return std::clamp(penRadius + 0.5f - distance, 0.0f, 1.0f);
}

} // namespace font3
