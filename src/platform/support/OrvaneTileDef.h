#pragma once
// A tile of those home screens that have some: its form, its texts and its pictures. Where there are none, it is only kept.
#include "engine/core/Enum.h"
#include "engine/core/Vectors.h"
#include <string>
#include <vector>

enum class EWP8TileTemplate { k_eFlip, k_eIconic, k_eCycle };
ENUM_NAMES(EWP8TileTemplate, k_eFlip, k_eIconic, k_eCycle)
enum class EMetroTileTemplate {
    TileSquareImage,
    TileSquareBlock,
    TileSquareText01,
    TileSquareText02,
    TileSquareText03,
    TileSquareText04,
    TileSquarePeekImageAndText01,
    TileSquarePeekImageAndText02,
    TileSquarePeekImageAndText03,
    TileSquarePeekImageAndText04,
    TileWideImage,
    TileWideImageCollection,
    TileWideImageAndText01,
    TileWideImageAndText02,
    TileWideBlockAndText01,
    TileWideBlockAndText02,
    TileWidePeekImageCollection01,
    TileWidePeekImageCollection02,
    TileWidePeekImageCollection03,
    TileWidePeekImageCollection04,
    TileWidePeekImageCollection05,
    TileWidePeekImageCollection06,
    TileWidePeekImageAndText01,
    TileWidePeekImageAndText02,
    TileWidePeekImage01,
    TileWidePeekImage02,
    TileWidePeekImage03,
    TileWidePeekImage04,
    TileWidePeekImage05,
    TileWidePeekImage06,
    TileWideSmallImageAndText01,
    TileWideSmallImageAndText02,
    TileWideSmallImageAndText03,
    TileWideSmallImageAndText04,
    TileWideSmallImageAndText05,
    TileWideText01,
    TileWideText02,
    TileWideText03,
    TileWideText04,
    TileWideText05,
    TileWideText06,
    TileWideText07,
    TileWideText08,
    TileWideText09,
    TileWideText10,
    TileWideText11
};
ENUM_NAMES(EMetroTileTemplate, TileSquareImage, TileSquareBlock, TileSquareText01, TileSquareText02, TileSquareText03, TileSquareText04,
           TileSquarePeekImageAndText01, TileSquarePeekImageAndText02, TileSquarePeekImageAndText03, TileSquarePeekImageAndText04,
           TileWideImage, TileWideImageCollection, TileWideImageAndText01, TileWideImageAndText02, TileWideBlockAndText01,
           TileWideBlockAndText02, TileWidePeekImageCollection01, TileWidePeekImageCollection02, TileWidePeekImageCollection03,
           TileWidePeekImageCollection04, TileWidePeekImageCollection05, TileWidePeekImageCollection06, TileWidePeekImageAndText01,
           TileWidePeekImageAndText02, TileWidePeekImage01, TileWidePeekImage02, TileWidePeekImage03, TileWidePeekImage04,
           TileWidePeekImage05, TileWidePeekImage06, TileWideSmallImageAndText01, TileWideSmallImageAndText02, TileWideSmallImageAndText03,
           TileWideSmallImageAndText04, TileWideSmallImageAndText05, TileWideText01, TileWideText02, TileWideText03, TileWideText04,
           TileWideText05, TileWideText06, TileWideText07, TileWideText08, TileWideText09, TileWideText10, TileWideText11)

struct OrvaneTileDef {
    std::string m_name = "Stats";
    EWP8TileTemplate m_wp8TemplateType = EWP8TileTemplate::k_eFlip;
    EMetroTileTemplate m_tileTemplateType = EMetroTileTemplate::TileSquareImage;
    std::vector<std::string> m_text, m_images;
    int m_expirationSeconds = -1; // for ever
    engine::Color m_wp8IconicTileColor{0, 1, 1, 1};
    static const bool g_described;
};
