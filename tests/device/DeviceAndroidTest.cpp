/*
 * Checks how a graphics chip's name, memory and model become a performance rating, and how
 * emulators, Android versions and notches are told from plain values. The calls are static and get
 * all they need as arguments, so no device is involved and the order of the checks doesn't matter.
 */
#include "device/DeviceAndroid.h"
#include <gtest/gtest.h>

using enum eDevicePerformance;

TEST(DeviceAndroid, RatesChips)
{
    struct Case {
        const char* m_name;
        eDevicePerformance m_rating;
        // Extras beyond the name for the rows that need them. Name and memory are filled in by the
        // loop, so setting them here has no effect.
        DeviceAndroid::Chip m_chip = {};
    };
    // Some names come twice: the model brings a Mali-T760 down from HIGH to MED, and graphics
    // memory of 1000 lifts a Mali-T720 from LOW to HIGH.
    for (const Case& one : {Case{"Adreno (TM) 320", LOW},
                            {"Adreno (TM) 330", HIGH},
                            {"Adreno 405", LOW},
                            {"Adreno 418", MED},
                            {"Adreno 505", LOW},
                            {"Adreno 506", MED},
                            {"Adreno 510", MED},
                            {"Adreno 520", HIGH},
                            {"Adreno 540", BEST},
                            {"Adreno 640", BEST},
                            {"Adreno", LOW},
                            {"Mali-T760", HIGH},
                            {"Mali-T760", MED, {.m_model = "Sony E5353"}},
                            {"Mali-T720", LOW},
                            {"Mali-T720", HIGH, {.m_graphicsMemory = 1000}},
                            {"Mali-G72", HIGH},
                            {"Mali-G76", BEST},
                            {"Mali-G52 MC2", MED},
                            {"Mali-400 MP", LOW},
                            {"NVIDIA Tegra 3", LOW},
                            {"NVIDIA Tegra X1", HIGH},
                            {"PowerVR Rogue GX6250", LOW},
                            {"PowerVR Rogue GX6650", MED},
                            {"PowerVR Rogue GT7600", HIGH},
                            {"PowerVR Rogue GT7200", MED},
                            {"PowerVR Rogue GE8320", LOW},
                            {"PowerVR Rogue Han", HIGH},
                            {"PowerVR SGX 544", LOW},
                            {"Intel HD x5", MED},
                            {"Other", LOW}}) {
        DeviceAndroid::Chip chip = one.m_chip;
        chip.m_name = one.m_name;
        chip.m_memory = 1000;
        EXPECT_EQ(DeviceAndroid::Rate(chip), one.m_rating) << one.m_name;
        // One less than 1000 makes any of these chips LOW, even an Adreno 640 that was BEST a
        // moment ago.
        chip.m_memory = 999;
        EXPECT_EQ(DeviceAndroid::Rate(chip), LOW) << one.m_name;
    }
}

TEST(DeviceAndroid, KnowsWhatItIs)
{
    EXPECT_TRUE(DeviceAndroid::IsEmulator({.m_model = "Android SDK built for x86"}));
    // The product's name alone doesn't make an emulator.
    EXPECT_FALSE(DeviceAndroid::IsEmulator({.m_model = "Pixel", .m_product = "sdk_phone"}));
    EXPECT_EQ(DeviceAndroid::VersionOf("Android OS 10 / API-29"), "10");
    const engine::Rect notch{500, 0, 80, 90};
    EXPECT_TRUE(DeviceAndroid::HasNotch(1080, 2340, {&notch, 1}));
    // The same notch doesn't count once width and height are swapped.
    EXPECT_FALSE(DeviceAndroid::HasNotch(2340, 1080, {&notch, 1}));
}
