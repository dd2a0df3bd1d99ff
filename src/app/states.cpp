/*
 * Gives a screen state its word, spelled like the enumerator; a value outside the enumeration
 * gives "".
 */
#include "app/states.h"

namespace ravoz {

std::string_view wordOf(ScreenState state) {
    // With no default label, a compiler can warn about a state without a case.
    switch (state) {
        case ScreenState::title: return "title";
        case ScreenState::select: return "select";
        case ScreenState::game: return "game";
        case ScreenState::parentsMenu: return "parentsMenu";
        case ScreenState::parentalGate: return "parentalGate";
        case ScreenState::calendar: return "calendar";
        case ScreenState::calendarInfo: return "calendarInfo";
    }
    return "";
}

}  // namespace ravoz
