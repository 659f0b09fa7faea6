/*
 * Hands the taps on a building up to the BuildingPlotWidget above it, which decides what they do.
 * The four handlers are bound by name in the description at the end and keep no state. Each of
 * them needs a plot widget above, as the result of the search is used unchecked.
 */
#include "screens/base/BuildingWidget.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "screens/base/BuildingPlotWidget.h"
#include "ui/placing/UiNode.h"

void BuildingWidget::Start()
{
    const auto plot = Owner().Parent();
    // The index is that of the plot among its siblings, not of this object within the plot.
    if (m_ui && plot) UiNode::Reparent("plot_ui", m_ui->GetTransform(), plot->SiblingIndex());
}

void BuildingWidget::OnDestroy()
{
    // Start has moved m_ui under another parent, so it doesn't go with this object by itself.
    if (m_ui) engine::World::Current().Destroy(*m_ui);
}

void BuildingWidget::OnBuildClicked() { GetAbove<BuildingPlotWidget>()->OnBuildClicked(); }
void BuildingWidget::OnCollectClicked() { GetAbove<BuildingPlotWidget>()->OnCollectClicked(); }
void BuildingWidget::OnUpgradeClicked() { GetAbove<BuildingPlotWidget>()->OnUpgradeClicked(); }
void BuildingWidget::OnBuildingSelected() { GetAbove<BuildingPlotWidget>()->OnBuildingSelected(); }

const bool BuildingWidget::g_described = engine::Describe<BuildingWidget>("BuildingWidget")
                                             .Set<&BuildingWidget::m_ui>("ui")
                                             .On<&BuildingWidget::OnBuildClicked>("OnBuildClicked")
                                             .On<&BuildingWidget::OnCollectClicked>("OnCollectClicked")
                                             .On<&BuildingWidget::OnUpgradeClicked>("OnUpgradeClicked")
                                             .On<&BuildingWidget::OnBuildingSelected>("OnBuildingSelected");
