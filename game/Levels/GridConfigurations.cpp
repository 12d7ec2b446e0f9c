#include "GridConfigurations.h"

// clang-format off
const GridLayout Grid1 = {
    "OObbaOO",
    "OcaacbO",
    "ObabaaO",
    "ObcbcbO",
    "OcacacO",
    "OabbaaO",
    "ObcbbcO",
    "OaaaabO",
    "OOOOOOO",
};
const GridLayout Grid2 = {
    "OOObOOO",
    "OOdbdOO",
    "ObdcdcO",
    "ccbcbbd",
    "bggcdcc",
    "bdbbdbd",
    "OcdcccO",
    "OObbdOO",
    "OOOcOOO",
};
const GridLayout Grid3 = {
    "dOaOaOa",
    "abbdadd",
    "adaabba",
    "bdbdddb",
    "adddada",
    "bbababa",
    "daddbdd",
    "dbbaada",
    "bObObOa",
};
const GridLayout Grid4 = {
    "OO___OO",
    "O_____O",
    "_______",
    "_______",
    "_______",
    "_______",
    "_______",
    "O_____O",
    "OO___OO",
};
// clang-format on
