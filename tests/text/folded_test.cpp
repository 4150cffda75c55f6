#include "text/folded.h"

#include <gtest/gtest.h>

using namespace kest::text;

TEST(FoldedText, IsTheSameHoweverANameIsTyped)
{
    const struct
    {
        const char *text, *folded;
    } cases[] = {
        {"AC/DC - T.N.T. [SC]", "ac/dc - t.n.t. [sc]"},
        {"BEYONCÉ", "beyonce"},
        {"Bjo\u0308rk", "bjork"}, // as some disks store "ö"
        {"Mötley Crüe Señorita Dvořák", "motley crue senorita dvorak"},
        {"Straße STRASSE ẞ", "strasse strasse ss"},
        {"Sigur Rós, Ægir, Þór, Łódź, Røyksopp, Đorđe, Œuvre", "sigur ros, aegir, thor, lodz, royksopp, dorde, oeuvre"},
        {"Işık İstanbul ısı", "isik istanbul isi"},
        {"МОСКВА Ёлка", "москва елка"},
        {"Νύχτες ΝΎΧΤΕΣ", "νυχτεσ νυχτεσ"},
        {"ガラス ｶﾞﾗｽ", "か\u3099らす か\u3099らす"},
        {"がらす", "か\u3099らす"},
        {"からす", "からす"},
        {"น้ำตา", "น\u0e49\u0e4dาตา"}, // the vowels and tones of Thai stay
        {"Tina O’Dell O´Dell “Live” Jay–Z", "tina o'dell o'dell \"live\" jay-z"},
        {"君が代　１９９９", "君か\u3099代 1999"}, // the wide space and digits of a Japanese keyboard
        {"a\xFF\xC3z", "a  z"},
        {"", ""},
    };
    for (const auto &c : cases)
        EXPECT_EQ(folded(c.text), c.folded) << c.text;
}

TEST(FoldedText, WordsAreLettersAndDigitsOfEveryScript)
{
    const struct
    {
        const char *text, *words;
    } cases[] = {
        {" Night/Day - Back In Town! ", "night day back in town"},
        {"Crème brûlée 2", "creme brulee 2"},
        {"«Ёлка» — 2-я", "елка 2 я"},
        {"（ガラス）の、少年", "か\u3099らす の 少年"},
        {"--- ’ …", ""},
    };
    for (const auto &c : cases)
        EXPECT_EQ(foldedWords(c.text), c.words) << c.text;
}
