/*
 * Declares a singleton screen with a static InitScreen for a plot index.
 */
#pragma once
#include "ui/screens/SingletonFEScreen.h"
class TrainingCampScreen : public ZT::SingletonFEScreen<TrainingCampScreen> {
public:
    static void InitScreen(int plotIndex);
};
