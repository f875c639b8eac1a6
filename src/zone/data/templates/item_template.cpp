/*
 * Describes ItemTemplate for reflection and messages, and creates the Properties of each new item.
 * The fields cover an item's whole course: dropping, picking up, carrying, using and wearing.
 * WireOrder decides what a message holds and in which sequence, while the QUARN_FIELD lines cover
 * more, since two fields are described but never put in a message.
 */
#include "zone/data/templates/item_template.h"

#include "zone/data/factory/zone_data_factory.h"
#include "zone/data/records/describe.h"
#include "zone/data/records/field_marks.h"

namespace QuarnCore::GameData::Zone {

QUARN_DESCRIBE_RECORD(ItemTemplate) {
  using Self = ItemTemplate;
  // Follows its own sequence: UseCoolDownTimeMS, fourth in the list below, comes near the end
  // here. Both ends of a message must agree on it.
  d.Class("QuarnCore.GameData.Zone.ItemTemplate", Base<ITemplateData>, IO::MessageTypeAttribute(0x4007),
          DescAttribute("掉落道具类数据结构"),
          IO::WireOrder(
              &Self::ID, &Self::Name, &Self::IconName, &Self::Pickable, &Self::PickTimeMS, &Self::RemoveOnFinishPick,
              &Self::PickTimes, &Self::ContinuousPick, &Self::CheckItemBodySize, &Self::GotCoolDownTimeMS,
              &Self::DropForAll, &Self::PlayerOnly, &Self::GotOnUse, &Self::DropMoneyMin, &Self::DropMoneyMax,
              &Self::GotEffect, &Self::GotEffectSelf, &Self::DropEffect, &Self::FileName, &Self::BodySize,
              &Self::BodyHeight, &Self::ClientVisible, &Self::LifeTimeMS, &Self::NoLifeTime, &Self::UseEffect,
              &Self::UseSpell, &Self::UseSummon, &Self::UseBuffs, &Self::EquipBuffs, &Self::MaxStackCount,
              &Self::HoldingLimit, &Self::IsInventoryUseable, &Self::UseCoolDownTimeMS, &Self::IsDuplicateInventory,
              &Self::SyncToServer, &Self::UseInProgressTimeMS, IO::In(IO::WireAs::InPlace(), &Self::Properties)));
  QUARN_FIELD(ID, DescAttribute("ID"));
  QUARN_FIELD(Name, DescAttribute("掉落道具名字"), LocalizationTextAttribute());
  QUARN_FIELD(IconName);
  QUARN_FIELD(UseCoolDownTimeMS, DescAttribute("使用间隔时间（毫秒）"));
  QUARN_FIELD(CheckItemBodySize, DescAttribute("道具拾取时检查物品bodysize"));
  QUARN_FIELD(Pickable, DescAttribute("道具是否可被手动检取（如果手动检取，则不能直接走上去获得）"));
  // Pickable starts as false, so the default of 2000 ms has no bearing until an item is set to be
  // picked by hand.
  QUARN_FIELD(PickTimeMS, DescAttribute("手动检取读条时间（毫秒）"), DependOnPropertyAttribute("Pickable", true));
  QUARN_FIELD(RemoveOnFinishPick, DescAttribute("拾取后删除"));
  QUARN_FIELD(PickTimes, DescAttribute("拾取次数次数等于0时拾取后消失"),
              DependOnPropertyAttribute("RemoveOnFinishPick", true));
  QUARN_FIELD(ContinuousPick, DescAttribute("连续拾取"));
  QUARN_FIELD(GotCoolDownTimeMS, DescAttribute("掉落后多久可以获得（毫秒）"));
  QUARN_FIELD(DropForAll, DescAttribute("掉落道具全阵营有效"));
  QUARN_FIELD(PlayerOnly, DescAttribute("掉落道具仅玩家有效"));
  QUARN_FIELD(GotOnUse, DescAttribute("获得即使用"));
  QUARN_FIELD(DropMoneyMin, DescAttribute("掉落金币最小值"));
  QUARN_FIELD(DropMoneyMax, DescAttribute("掉落金币最大值"));
  QUARN_FIELD(GotEffect, DescAttribute("获得后的特效(检取者)"));
  QUARN_FIELD(GotEffectSelf, DescAttribute("获得后的特效(自身)"));
  QUARN_FIELD(DropEffect, DescAttribute("掉落时的特效"));
  QUARN_FIELD(FileName, DescAttribute("资源模型名字"), ResourceIDAttribute());
  // A radius by its label: 1 reaches 1 to each side of the item, not half of that.
  QUARN_FIELD(BodySize, DescAttribute("拾取范围，半径"));
  QUARN_FIELD(BodyHeight, DescAttribute("拾取高度"));
  QUARN_FIELD(ClientVisible, DescAttribute("客户端可见"));
  QUARN_FIELD(NoLifeTime, DescAttribute("无过期时间"));
  // Depends on NoLifeTime being false, the reverse of the other conditions here. That is also the
  // default, so a new item has a limit of 10000 ms.
  QUARN_FIELD(LifeTimeMS, DescAttribute("道具产生后，持续时间(毫秒)"), DependOnPropertyAttribute("NoLifeTime", false));
  QUARN_FIELD(UseEffect, DescAttribute("使用后的特效"));
  QUARN_FIELD(UseSpell, DescAttribute("使用后释放一个法术"));
  QUARN_FIELD(UseSummon, DescAttribute("使用后召唤单位"));
  QUARN_FIELD(UseBuffs, DescAttribute("使用后增加BUFF列表"));
  QUARN_FIELD(EquipBuffs, DescAttribute("装备后增加BUFF列表"));
  QUARN_FIELD(MaxStackCount, DescAttribute("在背包内最大堆叠数量"));
  // Separate from MaxStackCount, which limits one stack and not the total held.
  QUARN_FIELD(HoldingLimit, DescAttribute("最大持有数量，0表示无上限"));
  QUARN_FIELD(IsInventoryUseable, DescAttribute("是否在背包内可使用"));
  QUARN_FIELD(IsDuplicateInventory, DescAttribute("是否可携带多个(包括堆叠)"));
  QUARN_FIELD(SyncToServer, OnlyKeptAttribute(), DescAttribute("同步到服务器（可持久化保存的道具）"));
  QUARN_FIELD(UseInProgressTimeMS, DescAttribute("背包道具使用读条(毫秒)"));
  // NotWritten goes with the absence of this field and the next from WireOrder; adding one to
  // messages means changing both places.
  QUARN_FIELD(BuyCostMoney, OnlyKeptAttribute(), DescAttribute("购买花费金币"), Mark::NotWritten);
  QUARN_FIELD(SellGotMoney, OnlyKeptAttribute(), DescAttribute("出售花费金币"), Mark::NotWritten);
  QUARN_FIELD(Properties, DescAttribute("道具扩展属性"), IO::WireAs::InPlace());
}

// The constructor that takes an ID delegates to this one, so items made either way have their
// Properties.
ItemTemplate::ItemTemplate() : Properties(ZoneDataFactory::Factory().CreateItemProperties()) {}

}  // namespace QuarnCore::GameData::Zone
