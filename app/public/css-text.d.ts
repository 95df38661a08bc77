/** Styles that a script carries: import styles from './menu.css' with { type: 'text' } */
declare module '*.css' {
  const styles: string;
  export default styles;
}
