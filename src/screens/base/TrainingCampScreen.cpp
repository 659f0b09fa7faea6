/*
 * Defines InitScreen with an empty body, so calling it changes nothing.
 */
#include "screens/base/TrainingCampScreen.h"
void TrainingCampScreen::InitScreen(int) {}
