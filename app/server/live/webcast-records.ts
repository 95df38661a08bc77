// The room's messages as plain records. A field that the wire leaves out is absent here too: never 0, "" or false.
// 64-bit ids are decimal text. Alternative names of one field come from older decoders and page data.

export interface WebcastImage {
  uri?: string;
  urlList?: string[];
}

export interface WebcastBadge {
  /** What the badge stands for: 8 gifter level, 10 fan club, 4 and 7 subscriber. */
  sceneType?: number;
  badgeScene?: number;
  badgeSceneType?: number;
  displayType?: number;
  privilegeLogExtra?: { level?: string; privilegeId?: string };
  logExtra?: { level?: string };
  image?: { image?: WebcastImage };
  text?: { key?: string; defaultPattern?: string };
  str?: { str?: string };
  combine?: { icon?: WebcastImage; text?: { key?: string; defaultPattern?: string }; str?: string };
}

export interface WebcastUser {
  id?: string;
  idStr?: string;
  /** The @ID. */
  displayId?: string;
  uniqueId?: string;
  nickname?: string;
  avatarThumb?: WebcastImage;
  avatarMedium?: WebcastImage;
  avatarLarge?: WebcastImage;
  badgeList?: WebcastBadge[] | WebcastBadge;
  badges?: WebcastBadge[] | WebcastBadge;
  payGrade?: { level?: number };
  fansClub?: {
    data?: { clubName?: string; level?: number; badge?: { icons?: Record<string, WebcastImage> } };
  };
  fansClubInfo?: { fansLevel?: number; fansScore?: number; badge?: WebcastImage; clubName?: string };
  subscribeInfo?: {
    isSubscribedToAnchor?: boolean;
    badge?: { originImg?: WebcastImage; previewImg?: WebcastImage };
  };
  badgeImageList?: WebcastImage[];
  realTimeIcons?: WebcastImage[];
  newRealTimeIcons?: WebcastImage[];
  mediaBadgeImageList?: WebcastImage[];
}

export interface WebcastText {
  key?: string;
  defaultPattern?: string;
  pieces?: { stringValue?: string; userValue?: { user?: WebcastUser } }[];
}

export interface WebcastGift {
  id?: string;
  name?: string;
  giftName?: string;
  combo?: boolean;
  /** 1: every press of a running streak brings a message. */
  type?: number;
  giftType?: number;
  diamondCount?: number;
  diamond_count?: number;
  image?: WebcastImage;
  icon?: WebcastImage;
}

export interface GiftMessage {
  giftId?: string;
  gift?: WebcastGift;
  giftDetails?: WebcastGift;
  /** The running total of a streak. */
  repeatCount?: number;
  /** 1 closes the streak. */
  repeatEnd?: number;
  groupId?: string;
  user?: WebcastUser;
  toUser?: WebcastUser;
}

export interface MemberMessage {
  common?: { displayText?: WebcastText };
  action?: number;
  user?: WebcastUser;
}

/** A banner across the room: a special entrance, a level-up and much that nobody needs here. */
export interface BarrageMessage {
  common?: { displayText?: WebcastText };
  msgType?: number;
  action?: number;
  user?: WebcastUser;
  content?: WebcastText;
  commonBarrageContent?: WebcastText;
  fansLevelParam?: { currentGrade?: number; user?: WebcastUser };
  userGradeParam?: { currentGrade?: number; user?: WebcastUser };
}

export interface ChatMessage {
  user?: WebcastUser;
  comment?: string;
}

export interface LikeMessage {
  user?: WebcastUser;
  /** This viewer's batch. */
  count?: number;
  /** The room's running total. */
  total?: number;
  totalLikeCount?: number;
}

/** A follow, a share or a new Super Fan: all that counts is who it was. */
export interface ViewerMessage {
  user?: WebcastUser | undefined;
}

/** Takes the messages of the room, each by its kind. */
export interface WebcastHandlers {
  gift(message: GiftMessage): void;
  member(message: MemberMessage): void;
  barrage(message: BarrageMessage): void;
  chat(message: ChatMessage): void;
  follow(message: ViewerMessage): void;
  share(message: ViewerMessage): void;
  like(message: LikeMessage): void;
  superFan(message: ViewerMessage): void;
}
